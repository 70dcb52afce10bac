import { expect, type Page, test } from '@playwright/test'
import { openDemo } from '../demo'

async function confirmAge(page: Page) {
  await page.getByRole('checkbox', { name: '我已满 18 周岁' }).check()
  await page.getByRole('button', { name: '确认进入' }).click()
}

test('a character outlives a refused word and a reload', async ({ page }) => {
  await page.setViewportSize({ width: 390, height: 844 })
  await openDemo(page, '/roles')
  await page.getByRole('tab', { name: '角色空间' }).click()
  await page.getByRole('tab', { name: '我的角色' }).click()
  await page.getByRole('button', { name: '自建角色', exact: true }).click()
  await confirmAge(page)
  const persona = page.getByLabel('人设正文')
  await page.getByLabel('名字').fill('阿宁')
  await persona.fill('她从违规开始')
  await page.getByLabel('开场白').fill('*她抬头* 你来了。')
  const save = page.getByRole('button', { name: '保存（先过机审）' })
  await save.click()
  await expect(page.getByRole('alert')).toContainText('第 3 字起「违规」')

  // The demo forgets the confirmation; once it is given again, the form is back.
  await page.reload()
  await page.getByRole('button', { name: '自建角色', exact: true }).click()
  await confirmAge(page)
  await expect(persona).toHaveValue('她从违规开始')
  await persona.fill('她守着一盏灯')
  await save.click()
  await page.getByRole('tab', { name: '我的角色' }).click()
  await expect(page.getByRole('button', { name: '阿宁' })).toBeVisible()
})

test('a script comes from an old text file, with a cover, and asks for the shelf', async ({ page }) => {
  await openDemo(page, '/roles')
  await page.getByRole('button', { name: '传剧本' }).click()
  await confirmAge(page)
  const buffer = Buffer.from([0xc6, 0xdc, 0xb4, 0xa8])
  await page.getByLabel('选 txt 文件').setInputFiles({ name: '雪夜.TXT', mimeType: 'text/plain', buffer })
  await expect(page.getByLabel('剧本名')).toHaveValue('雪夜')
  await expect(page.getByLabel('剧本正文')).toHaveValue('栖川')
  const picture = await page.screenshot({ type: 'png' })
  await page
    .getByLabel('选封面图（可选）')
    .setInputFiles({ name: 'cover.png', mimeType: 'image/png', buffer: picture })
  await page.getByRole('button', { name: '换一张' }).waitFor()
  await page.getByRole('button', { name: '保存（先过机审）' }).click()

  await expect(page.getByRole('button', { name: '去掉封面' })).toBeVisible()
  await page.getByRole('button', { name: '申请上架' }).click()
  await expect(page.getByText('申请上架中')).toBeVisible()
  await page.getByRole('button', { name: '撤回申请' }).click()
  await expect(page.getByText('仅自用')).toBeVisible()
})
