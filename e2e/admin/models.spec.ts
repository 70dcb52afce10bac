import { expect, test } from '@playwright/test'
import { openDemo } from '../demo'

test.use({ viewport: { width: 1440, height: 900 } })

test('a model of the gateway comes onto the shelf, which stays as it was arranged', async ({ page }) => {
  await openDemo(page, '/admin/models')
  const shelf = page.getByRole('table', { name: '模型目录' })
  // A folded group keeps the names of its models unseen, for the browser's search.
  const rowsOf = (name: string) => shelf.locator('[data-row]').filter({ hasText: name })

  await page.getByRole('button', { name: '拉取岱衡模型' }).click()
  const gateway = page.getByRole('dialog', { name: '拉取岱衡模型' })
  await gateway.getByPlaceholder('筛选模型名或渠道名…').fill('flash')
  const onboard = gateway.getByRole('button', { name: '上架' })
  await expect(onboard).toHaveCount(1)
  await onboard.dblclick()
  const editor = page.getByRole('dialog', { name: '上架岱衡模型 · deepseek-v4-flash' })
  await editor.getByLabel(/^输入价 · 缓存未命中/).fill('2')
  await editor.getByLabel(/^输出价/).fill('8')
  await editor.getByLabel(/^上下文窗口/).fill('128000')
  await editor.getByRole('button', { name: '保存' }).click()
  await expect(rowsOf('deepseek-v4-flash')).toContainText('¥8.00 / 百万')

  // Folded groups and widths belong to the device.
  await shelf.getByRole('button', { name: /^生视频类/ }).click()
  await expect(rowsOf('Seedance 2.0 4K')).toBeHidden()
  const heading = shelf.getByRole('columnheader', { name: '供应商' })
  const before = (await heading.boundingBox())?.width ?? 0
  await heading.getByRole('separator').hover()
  await page.mouse.down()
  await page.mouse.move(900, 300, { steps: 4 })
  await page.mouse.up()
  const widthOf = async () => Math.round((await heading.boundingBox())?.width ?? 0)
  const width = await widthOf()
  expect(width).toBeGreaterThan(before + 100)
  await page.reload()
  await expect.poll(widthOf).toBe(width)
  await expect(rowsOf('Seedance 2.0 4K')).toBeHidden()
})
