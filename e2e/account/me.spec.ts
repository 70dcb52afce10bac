import { expect, test } from '@playwright/test'
import { openDemo } from '../demo'

/** Three times as wide as high, clear but for a green dot in the middle and red ends. */
const PHOTO = `<svg xmlns="http://www.w3.org/2000/svg" width="300" height="100">
  <rect width="90" height="100" fill="#f00"/><rect x="210" width="90" height="100" fill="#f00"/>
  <circle cx="150" cy="50" r="20" fill="#0a0"/>
</svg>`

test('theme and photo are chosen in one place and are still there after a reload', async ({ page }) => {
  await openDemo(page, '/me')
  await page.getByRole('button', { name: /^外观设置/ }).click()
  const sheet = page.getByRole('dialog', { name: '外观设置' })
  await sheet.getByRole('radio', { name: '素笺' }).click()
  await page.keyboard.press('ArrowRight')
  await expect(sheet.getByRole('radio', { name: '夜黛' })).toBeFocused()
  await expect(page.locator('html')).toHaveAttribute('data-theme', 'dark')

  const choice = page.waitForEvent('filechooser')
  await sheet.getByRole('button', { name: '从相册选择头像' }).click()
  await (await choice).setFiles({
    name: 'photo.svg',
    mimeType: 'image/svg+xml',
    buffer: Buffer.from(PHOTO),
  })
  await expect(sheet.getByRole('img', { name: '当前本地图片头像' })).toBeVisible()

  await page.reload()
  await expect(page.locator('html')).toHaveAttribute('data-theme', 'dark')
  const avatar = page.getByRole('region', { name: '账户信息' }).locator('img')
  const [side, corner, middle] = await avatar.evaluate(async (image: HTMLImageElement) => {
    await image.decode()
    const canvas = document.createElement('canvas')
    canvas.width = image.naturalWidth
    canvas.height = image.naturalHeight
    const pen = canvas.getContext('2d')
    pen?.drawImage(image, 0, 0)
    const at = (place: number) => [...(pen?.getImageData(place, place, 1, 1).data ?? [])].slice(0, 3)
    return [[canvas.width, canvas.height], at(6), at(64)]
  })
  expect(side).toEqual([128, 128])
  for (const value of corner ?? []) expect(value).toBeGreaterThan(245)
  expect(middle?.[1]).toBeGreaterThan(150)
  expect(middle?.[0]).toBeLessThan(20)
})
