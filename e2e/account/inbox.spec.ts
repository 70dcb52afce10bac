import { expect, test } from '@playwright/test'
import { announcement, notice } from '../../src/vNext/testing/records/inbox'
import { openDemo } from '../demo'
import { skipIntroductions } from '../settledUser'

test('two tabs that ask at the same time tell of a notice once', async ({ context }) => {
  await skipIntroductions(context)
  await context.addInitScript(
    news => {
      const poll = async () => {
        const isOut = localStorage.getItem('news') !== null
        await new Promise(resolve => setTimeout(resolve, 300))
        return { feedbackUnread: 0, latestReplyAt: null, noticeUnread: 1, notices: isOut ? [news] : [] }
      }
      window.qcReplaceOperations = () => ({ inbox: { poll } })
    },
    notice({ title: '河上起雾', createdAt: new Date(Date.now() + 3_600_000).toISOString() }),
  )

  const tabs = [await context.newPage(), await context.newPage()]
  for (const tab of tabs) {
    await tab.goto('/?role=user#/me')
    // The first answer has arrived.
    await expect(tab.getByText('1 条新消息')).toBeVisible()
  }
  await Promise.all(
    tabs.map(tab =>
      tab.evaluate(() => {
        localStorage.setItem('news', '')
        document.dispatchEvent(new Event('visibilitychange'))
      }),
    ),
  )
  const told = async () =>
    (await Promise.all(tabs.map(tab => tab.getByText('收到通知：河上起雾').count()))).join('')
  await expect.poll(told).toMatch(/1/)
  await tabs[0]?.waitForTimeout(1000)
  expect(await told()).toMatch(/^(01|10)$/)
})

test('an announcement waits until the user has written', async ({ page }) => {
  const unacked = [announcement({ title: '河上起雾', imageUrl: null })]
  await openDemo(page, '/feedback', { as: 'user', answers: { announcements: { unacked } } })
  const draft = page.getByLabel('反馈内容')
  await draft.pressSequentially('川流不息', { delay: 400 })
  await expect(draft).toHaveValue('川流不息')
  await expect(page.getByRole('dialog', { name: '河上起雾' })).toHaveCount(0)
  await draft.blur()
  await page.getByRole('button', { name: '已收到' }).click()
  await expect(page.getByRole('dialog', { name: '河上起雾' })).toHaveCount(0)
})

test('the receipt of an erasure cannot be left behind unasked', async ({ page }) => {
  await openDemo(page, '/me', { as: 'user' })
  await page.goto('/?role=user#/me/erasure')
  await page.getByLabel('当前密码').fill('a-long-password')
  await page.getByRole('checkbox').check()
  await page.getByRole('button', { name: '验证身份并申请注销' }).click()
  await expect(page.getByLabel('回执密钥')).toHaveValue(/.{20}/)

  await page.goBack()
  await page.getByRole('button', { name: '取消', exact: true }).click()
  await expect(page).toHaveURL(/erasure/)
  const download = page.waitForEvent('download')
  await page.getByRole('button', { name: '下载回执' }).click()
  expect((await download).suggestedFilename()).toMatch(/^qichuan-erasure-.+\.txt$/)
  await page.getByRole('link', { name: '返回' }).click()
  await expect(page).toHaveURL(/#\/me$/)
})
