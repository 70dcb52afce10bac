import { expect, test } from '@playwright/test'
import { publishRequests } from '../../src/vNext/testing/records/roleCards'
import { openDemo } from '../demo'

test.use({ viewport: { width: 1280, height: 800 } })

test('scripts are read and decided on with the keyboard alone, each from its beginning', async ({ page }) => {
  const requests = publishRequests(3, { status: 'pending' })
  const [first] = requests
  if (!first) throw new Error('no request')
  await openDemo(page, '/admin/roleplay', {
    answers: { admin: { roleplayPublishRequests: requests, approveRoleplayPublishRequest: first } },
  })
  const title = page.getByRole('article').locator('header b')
  await page.getByRole('tab', { name: '复核台' }).press('Enter')
  await expect(title).toHaveText('江边的清晨')
  await page.keyboard.press('Tab')
  await page.keyboard.press('PageDown')
  await expect(title).not.toBeInViewport()
  await page.keyboard.press('Control+a')
  await page.keyboard.press('a')

  await expect(title).toContainText('一条很长很长的说明')
  await expect(title).toBeInViewport()
  await page.keyboard.press('PageDown')
  await expect(title).not.toBeInViewport()
  const note = page.getByRole('textbox', { name: /批注/ })
  // Nobody has read a script that came a moment ago: the first press may count for nothing.
  await expect(async () => {
    await page.keyboard.press('r')
    await expect(note).toBeFocused({ timeout: 200 })
  }).toPass()
  await page.keyboard.type('太长了')
  await expect(note).toHaveValue('太长了')
})
