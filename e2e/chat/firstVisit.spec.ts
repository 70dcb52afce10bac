import { expect, test } from '@playwright/test'
import { answerEnded, lastMessage, say } from './fixtures'

test('a newcomer gets from the first page to the first answer', async ({ page }) => {
  await page.goto('/')
  await page
    .getByRole('dialog', { name: '未成年人保护提醒' })
    .getByRole('button', { name: '我知道了' })
    .click()
  const tour = page.getByRole('dialog', { name: '新手引导' })
  await expect(tour).toContainText('我是栖川小助手')
  await tour.getByRole('button', { name: '跳过' }).click()
  await expect(tour).toBeHidden()
  await page.getByRole('dialog', { name: '欢迎体验栖川' }).getByRole('button', { name: '已收到' }).click()
  // The bubbles that explain single controls: only now, so that nothing covers them.
  await page.getByRole('button', { name: '跳过这部分' }).click()

  await say(page, '周末想去一座临水的老城')
  await expect(page.getByRole('button', { name: '停止生成' })).toBeVisible()
  await answerEnded(page)
  await expect(lastMessage(page)).toContainText('告诉我城市、人数和预算')

  // Nothing of this is shown twice.
  await page.reload()
  await expect(page.getByRole('button', { name: /^当前模型/ })).toBeEnabled()
  await expect(page.getByRole('dialog')).toHaveCount(0)
  await expect(page.getByRole('button', { name: '跳过这部分' })).toHaveCount(0)
})
