import { expect, test } from '@playwright/test'
import { openDemo } from '../demo'

test('a search key is sent with Enter, and the provider on show is there again after a reload', async ({
  page,
}) => {
  await openDemo(page, '/admin/web-search')
  const bocha = page.getByRole('button', { name: /^博查搜索/ })
  await bocha.click()
  const box = page.getByLabel('API Key', { exact: true })
  // Enter must say what is wrong while the button waits for a text.
  await expect(page.getByRole('button', { name: '保存并启用' })).toBeDisabled()
  await box.press('Enter')
  await expect(page.getByRole('alert')).toHaveText(/8–512 位/)
  await page.reload()
  await expect(bocha).toHaveAttribute('aria-pressed', 'true')

  await box.fill('sk-12345678')
  await box.press('Enter')
  await expect(bocha).toHaveText(/使用中.*尾号 5678/)
  await expect(box).toHaveValue('')
  const count = page.getByRole('textbox', { name: '剩余次数' })
  await count.fill('600')
  await count.press('Enter')
  await expect(bocha).toHaveText(/剩余约 600 次/)
})
