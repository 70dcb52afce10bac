import { expect, test } from '@playwright/test'
import { openDemo } from '../demo'

const PROMPT = '河水绕过石头，重新合拢'

test.use({ viewport: { width: 390, height: 844 } })

test('a video is ordered, found again after leaving the page, and played', async ({ page }) => {
  await page.clock.install()
  await openDemo(page, '/videos', { as: 'user' })
  const prompt = page.getByRole('textbox', { name: '画面描述' })
  await prompt.fill(PROMPT)
  await page.getByRole('radio', { name: '9:16 竖屏' }).click()
  await page.reload()
  await expect(prompt).toHaveValue(PROMPT)
  await expect(page.getByRole('radio', { name: '9:16 竖屏' })).toBeChecked()

  await page.getByRole('button', { name: '生成', exact: true }).click()
  await expect(page.getByText('任务已排队，即将开始生成…')).toBeVisible()
  await page.getByRole('link', { name: '返回聊天' }).click()
  await expect(page).toHaveURL(/#\/chat/)
  await page.evaluate(() => location.assign('#/videos'))
  await expect(prompt).toHaveValue(PROMPT)
  await page.getByRole('radio', { name: '任务' }).click()
  const task = page.getByRole('article').filter({ hasText: PROMPT })
  await expect(task).toBeVisible()

  await expect(async () => {
    await page.clock.fastForward(12_000)
    await expect(task).toBeHidden({ timeout: 500 })
  }).toPass()
  await page.getByRole('radio', { name: '成片' }).click()
  await task.getByRole('button', { name: '播放视频' }).click()
  const player = page.getByRole('dialog', { name: '播放视频' })
  await expect(player).toContainText(PROMPT)
  await expect(player.locator('video')).not.toHaveJSProperty('videoWidth', 0)
  await page.keyboard.press('Escape')
  await expect(player).toBeHidden()
  await expect(task.getByRole('button', { name: '播放视频' })).toBeFocused()
})
