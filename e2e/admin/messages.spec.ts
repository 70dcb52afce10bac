import { expect, test } from '@playwright/test'
import { openDemo } from '../demo'

const goTo = (hash: string) => `location.assign('#${hash}')`

test('an announcement with a picture reaches the users, until it is taken back', async ({ page }) => {
  await openDemo(page, '/admin/announcements')
  await page.getByLabel('标题（选填）').fill('端午停机')
  await page.getByLabel('公告内容').fill('今晚十一点维护')
  const buffer = await page.screenshot({ type: 'png' })
  await page.getByLabel('配图（选填）').setInputFiles({ name: 'poster.png', mimeType: 'image/png', buffer })
  await expect(page.getByAltText('已选配图')).toBeVisible()

  // Nothing written is lost on the way out.
  await page.getByRole('link', { name: '推送通知' }).click()
  await page.getByRole('dialog').getByRole('button', { name: '取消' }).click()
  await page.getByRole('button', { name: '发布公告' }).click()
  const question = page.getByRole('dialog', { name: '发布这条公告？' })
  await expect(question).toContainText('「端午停机」，确认内容无误再发布。本条带 1 张配图。')
  await question.getByRole('button', { name: '发布' }).dblclick()
  const published = page.getByRole('row', { name: /端午停机/ })
  await expect(published.getByRole('img')).toBeVisible()

  const usersView = page.getByRole('heading', { name: '端午停机' })
  await page.evaluate(goTo('/announcements?tab=announcements'))
  await expect(usersView).toBeVisible()
  await page.evaluate(goTo('/admin/announcements'))
  await published.getByRole('button', { name: '撤下' }).click()
  await page.getByRole('dialog').getByRole('button', { name: '撤下' }).click()
  await expect(published).toContainText('已撤下')
  await page.evaluate(goTo('/announcements?tab=announcements'))
  await expect(page.getByText('欢迎体验栖川').first()).toBeVisible()
  await expect(usersView).toHaveCount(0)
})

test('staff reads a feedback with what came with it, and the answer stands on the user’s page', async ({
  page,
}) => {
  await openDemo(page, '/admin/feedback')
  const row = page.getByRole('row', { name: /guest02/ })
  await row.getByRole('button', { name: '查看截图' }).click()
  await expect(page.getByAltText('反馈截图')).toBeVisible()
  await page.keyboard.press('Escape')

  await row.getByRole('button', { name: '回复' }).click()
  const sheet = page.getByRole('dialog', { name: '回复反馈' })
  await page.keyboard.type('表格已经能横着滑了')
  await page.keyboard.press('Escape')
  await expect(sheet).toBeHidden()
  await row.getByRole('button', { name: '回复' }).click()
  await sheet.getByRole('button', { name: '发送回复' }).dblclick()
  await expect(sheet.getByRole('listitem')).toHaveText([/表格已经能横着滑了/])
  await page.keyboard.press('Escape')
  await expect(row.getByRole('button', { name: '回复（已回 1 条）' })).toBeVisible()
  await page.evaluate(goTo('/feedback'))
  await expect(page.getByText('表格已经能横着滑了')).toBeVisible()
})
