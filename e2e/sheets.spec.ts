import { expect, type Locator, test } from '@playwright/test'
import { openDemo } from './demo'

const boxOf = async (element: Locator) => {
  const box = await element.boundingBox()
  if (!box) throw new Error('It is not on the screen')
  return box
}

test('a sheet rises from the edge of a phone, and on a desktop stands in the middle', async ({ page }) => {
  const sheet = page.getByRole('dialog', { name: '修改昵称' })
  const gaps = async () => {
    const { y, height } = await boxOf(sheet)
    return { above: y, below: (page.viewportSize()?.height ?? 0) - y - height }
  }
  await page.setViewportSize({ width: 390, height: 844 })
  await openDemo(page, '/me')
  await page.getByRole('button', { name: '修改昵称' }).click()
  await expect.poll(async () => (await gaps()).below).toBe(0)

  await page.setViewportSize({ width: 1440, height: 900 })
  await expect.poll(async () => (await gaps()).above - (await gaps()).below).toBeCloseTo(0, 0)
})

test('what is found in a sheet does not move the field in which one searches', async ({ page }) => {
  await page.setViewportSize({ width: 1440, height: 900 })
  await openDemo(page, '/chat')
  await page.getByRole('button', { name: /^当前模型/ }).click()
  const sheet = page.getByRole('dialog', { name: '选择模型' })
  const field = sheet.getByRole('textbox', { name: '搜索模型' })
  await field.click()
  const [searched, all] = [await boxOf(field), await boxOf(sheet)]
  await field.pressSequentially('deep')
  await expect.poll(async () => (await boxOf(sheet)).height).toBeLessThan(all.height / 2)
  expect(await boxOf(field)).toEqual(searched)
})
