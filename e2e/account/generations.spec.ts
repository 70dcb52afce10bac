import { expect, test } from '@playwright/test'
import { videoTask } from '../../src/vNext/testing/records/works'
import { openDemo } from '../demo'

test('of two tabs, the one that was in sight last tells of a finished video', async ({ context }) => {
  const task = videoTask({ id: 'v', status: 'processing', prompt: '河水绕过石头' })
  const answers = {
    videos: {
      tasks: { items: [task], nextCursor: null },
      task: { task: { ...task, status: 'succeeded' as const } },
    },
  }
  const tabs = [await context.newPage(), await context.newPage()] as const
  for (const tab of tabs) {
    await tab.clock.install()
    await openDemo(tab, '/chat', { as: 'user', answers })
    await expect(tab.locator('.qc-gendone-place')).toBeAttached()
  }
  // Their clocks are one: pausing the first stops the second.
  for (const tab of tabs) await tab.clock.pauseAt(Date.now() + 5000)

  const [earlier, later] = tabs
  const title = '视频生成完成'
  // In steps shorter than the notice stays.
  await expect(async () => {
    for (const tab of tabs) await tab.clock.fastForward(4000)
    await expect(earlier.getByText(title)).toHaveCount(0, { timeout: 1 })
    await expect(later.getByText(title)).toBeVisible({ timeout: 200 })
  }).toPass({ intervals: [100] })
  await later.getByRole('status').getByRole('link', { name: title }).click()
  await expect(later).toHaveURL(/#\/videos/)
})
