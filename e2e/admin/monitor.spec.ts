import { expect, test } from '@playwright/test'
import { openDemo } from '../demo'

test.use({ viewport: { width: 1280, height: 800 } })

test('a flagged prompt leads to its picture and to what else its user made', async ({ page, context }) => {
  await openDemo(page, '/admin/content-monitor')
  const event = page.getByRole('row', { name: /远离毒品/ })
  const opened = context.waitForEvent('page')
  await event.getByRole('link', { name: '查看原图' }).click()
  const picture = await opened
  await expect(picture.locator('img')).toHaveJSProperty('complete', true)
  expect(await picture.evaluate(() => [document.contentType, window.opener])).toEqual(['image/png', null])
  await picture.close()

  await event.getByRole('button', { name: '查看记录' }).click()
  const history = page.getByRole('dialog', { name: '小满 的使用记录' })
  await history.getByRole('tab', { name: '视频' }).click()
  await page.reload()
  await history.getByRole('button', { name: '看成片' }).click()
  await expect(history.locator('video')).toHaveJSProperty('error', null)
  await expect
    .poll(() => history.locator('video').evaluate((clip: HTMLVideoElement) => clip.videoWidth))
    .toBeGreaterThan(0)
})

test('no reload takes unsaved terms along unasked', async ({ page }) => {
  await openDemo(page, '/admin/content-monitor')
  await page.getByRole('button', { name: '查看/编辑「伪造」的词条' }).first().click()
  const term = page.getByRole('textbox', { name: '新增词条' })
  await term.fill('假章')
  await term.press('Enter')
  page.once('dialog', question => question.dismiss())
  await page.evaluate(() => location.reload())
  await expect(page.getByRole('button', { name: '删除词条「假章」' })).toBeVisible()
})
