import { expect, test } from '@playwright/test'
import { ledgerLines } from '../src/vNext/testing/records/wallet'
import { openDemo, paged } from './demo'
import { skipIntroductions } from './settledUser'

test('a page that was left is found again as it was, also by way of one that asks before it lets go', async ({
  page,
}) => {
  const lines = ledgerLines(90).map((line, index) => ({ ...line, description: `第 ${index + 1} 笔` }))
  const answers = { wallet: { transactions: paged(lines) } }
  await openDemo(page, '/wallet', { as: 'user', answers })
  await expect(page.getByRole('heading', { name: '钱包' })).toBeVisible()
  await page.goto('/?role=user#/wallet/transactions')
  const filter = page.getByRole('button', { name: '充值' })
  await filter.click()
  const more = page.getByRole('button', { name: '加载更多' })
  const line = page.getByText('第 60 笔')
  await more.click()
  await more.click()
  // Rows far down are drawn as they come near.
  await expect(async () => {
    await more.scrollIntoViewIfNeeded()
    await expect(line).toBeInViewport({ timeout: 500 })
  }).toPass()
  const expectSamePlace = async () => {
    await expect(line).toBeInViewport()
    await expect(filter).toHaveAttribute('aria-pressed', 'true')
  }

  await page.goto('/?role=user#/feedback')
  await page.getByLabel('反馈内容').fill('写了一半')
  const question = page.getByRole('dialog', { name: '放弃未保存的修改？' })
  await page.goBack()
  await question.getByRole('button', { name: '取消' }).click()
  await expect(question).toBeHidden()
  await page.goBack()
  await question.getByRole('button', { name: '放弃' }).click()

  await expectSamePlace()
  await page.reload()
  await expectSamePlace()
  await page.goBack()
  await expect(page).toHaveURL(/#\/wallet$/)
})

test('"back" closes what lies over the very first page of a visit, and only then leaves it', async ({
  page,
}) => {
  await skipIntroductions(page.context())
  await page.setViewportSize({ width: 390, height: 844 })
  await page.goto('/ios.html')
  await page.goto('/#/chat')
  const drawer = page.getByRole('dialog', { name: '会话', exact: true })
  const open = page.getByRole('button', { name: '会话列表' })
  for (const _time of [1, 2]) {
    await open.click()
    await expect(drawer).toBeVisible()
    await page.goBack()
    await expect(drawer).toBeHidden()
  }
  await expect(page).toHaveURL(/#\/chat$/)
  await page.goBack()
  await expect(page).toHaveURL(/ios\.html$/)
})
