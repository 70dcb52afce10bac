import { expect, test } from '@playwright/test'
import { conversations } from '../src/vNext/testing/records/conversations'
import { openDemo, paged } from './demo'

test('the console is closed to plain users and open to operators', async ({ page }) => {
  const refusal = page.getByText('当前账号不是管理员')
  await openDemo(page, '/admin', { as: 'user' })
  await expect(refusal).toBeVisible()
  await openDemo(page, '/admin', { as: 'operator' })
  await expect(page.getByRole('heading')).not.toHaveCount(0)
  await expect(refusal).toBeHidden()
})

test('a page gets the records of the test, portion by portion', async ({ page }) => {
  const rows = conversations(120)
  const answers = { conversations: { list: paged(rows), messages: paged([]) } }
  await openDemo(page, '/chat', { answers })
  const more = page.getByRole('button', { name: '加载更多会话' })
  const last = page.getByText(rows.at(-1)?.title ?? '', { exact: true })
  await expect(more).toBeVisible()
  await expect(last).toBeHidden()
  await expect(async () => {
    if (await more.isVisible()) await more.click({ timeout: 500 })
    await expect(last).toBeVisible({ timeout: 500 })
  }).toPass()
  await expect(more).toBeHidden()
})
