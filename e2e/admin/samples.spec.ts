import { expect, test } from '@playwright/test'
import { openDemo } from '../demo'

test('a film sample reaches the studio once its video is there', async ({ page }) => {
  await openDemo(page, '/admin/video-samples')
  const buffer = await page.screenshot({ type: 'png' })
  await page.getByRole('button', { name: '新增样品' }).click()
  await page.getByLabel('标题').fill('江上渔火')
  await page.getByLabel('提示词', { exact: true }).fill('夜里的江面，两点渔火')
  await page.getByLabel('档位显示名').fill('快速档')
  await page.getByRole('button', { name: '保存' }).dblclick()

  const row = page.getByRole('row', { name: /江上渔火/ })
  await row.getByRole('button', { name: '编辑' }).click()
  const editor = page.getByRole('dialog')
  await editor.getByLabel(/^封面/).setInputFiles({ name: 'p.png', mimeType: 'image/png', buffer })
  await expect(editor.getByText(/^已上传 ·/)).toHaveCount(1)
  await editor.getByLabel(/^成片/).setInputFiles({ name: 'v.mp4', mimeType: 'video/mp4', buffer })
  await expect(editor.getByText(/^已上传 ·/)).toHaveCount(2)
  await editor.getByRole('button', { name: '取消' }).click()
  await expect(row.getByAltText('封面缩略')).toBeVisible()
  await row.getByRole('switch').click()
  await expect(row.getByRole('switch')).toBeChecked()

  await page.evaluate(() => location.assign('#/videos'))
  await expect(page.getByRole('button', { name: '播放样片 江上渔火' })).toBeVisible()
})

test('a suggestion is sent by its button alone, and does not stay for ever when its end is typed half-way', async ({
  page,
}) => {
  await openDemo(page, '/admin/suggestions')
  await page.getByLabel('按钮文案').fill('看花')
  await page.keyboard.press('Enter')
  const end = page.getByLabel('生效结束（选填）')
  await end.click()
  await page.keyboard.type('05')
  await page.getByRole('button', { name: '上架推荐语' }).click()
  await expect(page.getByRole('alert')).toHaveText('生效时间还没填完整')
  await end.fill('2099-05-01T10:00')
  await page.getByRole('button', { name: '上架推荐语' }).dblclick()
  await expect(page.getByRole('row', { name: /看花/ })).toContainText('即刻 ~ 2099-05-01 10:00')
})
