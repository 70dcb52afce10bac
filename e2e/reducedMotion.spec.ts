import { expect, test } from '@playwright/test'
import { openDemo } from './demo'

test('who wants no motion finds a menu beside its control, also after the window has changed', async ({
  page,
}) => {
  await page.emulateMedia({ reducedMotion: 'reduce' })
  await page.setViewportSize({ width: 1200, height: 800 })
  await openDemo(page, '/chat')
  const control = page.locator('.qc-websearch-pill')
  await control.click()
  const left = (place: typeof control) => place.evaluate(element => element.getBoundingClientRect().left)
  await page.setViewportSize({ width: 900, height: 700 })
  await expect.poll(() => left(page.locator(':popover-open'))).toBe(await left(control))
})
