import { expect, type Page, test } from '@playwright/test'
import { roleCard } from '../../src/vNext/testing/records/roleCards'
import { openDemo } from '../demo'

async function confirmAge(page: Page) {
  await page.getByRole('checkbox', { name: '我已满 18 周岁' }).check()
  await page.getByRole('button', { name: '确认进入' }).click()
  await expect(page.getByRole('dialog', { name: '进入前的确认' })).toBeHidden()
}

test('a newcomer is three taps from a story, begins one however often they press, and finds it again', async ({
  page,
}) => {
  await page.setViewportSize({ width: 390, height: 844 })
  await openDemo(page, '/roles')
  await page.getByRole('button', { name: '雾港来信', exact: true }).click()
  await page.getByRole('checkbox', { name: '我已满 18 周岁' }).check()
  await page.getByRole('button', { name: '开始冒险' }).dblclick()
  await expect(page).toHaveURL(/#\/tavern$/)
  await expect(page.getByText('末班轮渡靠岸时')).toBeVisible()

  await page.goBack()
  await page.getByRole('tab', { name: '角色空间' }).click()
  await page.getByRole('tab', { name: '角色会话' }).click()
  const stories = page.getByRole('button', { name: '雾港来信' })
  await expect(stories).toHaveCount(1)
  await stories.click()
  await expect(page.getByText('末班轮渡靠岸时')).toBeVisible()
})

test('the shelf grows ahead of the reader', async ({ page }) => {
  const plaza = Array.from({ length: 150 }, (_, n) =>
    roleCard({ id: `s${n}`, type: 'script', name: `第${n}本`, portraitUrl: null, divinationKind: null }),
  )
  await openDemo(page, '/roles', { answers: { roleplay: { plaza } } })
  const books = page.locator('article')
  await expect(books).toHaveCount(60)
  await books.nth(59).scrollIntoViewIfNeeded()
  await expect(books).toHaveCount(120)
  await page.getByRole('radio', { name: '列表' }).click()
  await expect(books).toHaveCount(60)
})

test('a hall of divination opens into its own world and leaves nothing over the chat', async ({ page }) => {
  await openDemo(page, '/xuanxue')
  await page.getByRole('button', { name: '塔罗 · 星夜牌桌' }).click()
  await confirmAge(page)
  await expect(page).toHaveURL(/#\/chat$/)
  await expect(page.getByText('牌在丝绒上铺成一道弧')).toBeVisible()
  await expect(page.locator('html')).toHaveAttribute('data-world', 'xing')
  await page.getByRole('textbox', { name: '消息输入框' }).click()

  await page.goBack()
  await expect(page.locator('html')).not.toHaveAttribute('data-world')
  await page.getByRole('button', { name: '八字 · 四柱堂' }).click()
  await page.goBack()
  await page.waitForTimeout(1500)
  await expect(page).not.toHaveURL(/xuanxue/)
  await expect(page.locator('.xx-door')).toHaveCount(0)
})
