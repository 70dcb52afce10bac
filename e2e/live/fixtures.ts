import { randomUUID } from 'node:crypto'
import { test as base, type Page } from '@playwright/test'

export { expect } from '@playwright/test'

/** Each test gets a backend of its own, signed out. */
export const test = base.extend({
  context: async ({ context, baseURL }, use) => {
    await context.addCookies([{ name: 'qc_case', value: randomUUID(), url: baseURL ?? '' }])
    await context.addInitScript(() => {
      localStorage.setItem('qc.vnext.minor-notice-ack.v1', new Date().toISOString())
    })
    await use(context)
  },
})

export async function signIn(page: Page, password = 'a-long-password'): Promise<void> {
  await page.getByLabel('账号', { exact: true }).fill('linzhou@example.com')
  await page.getByLabel('密码', { exact: true }).fill(password)
  await page.getByRole('button', { name: '登录', exact: true }).click()
}
