import { randomUUID } from 'node:crypto'
import { test as base, expect, type Page } from '@playwright/test'
import type { UserRole } from '../../src/vNext/core/api/types'
import { ACCOUNTS } from '../server/accounts'
import { skipIntroductions } from '../settledUser'

export { expect }

/** Each test gets a backend of its own, signed out. None may do what the security policy forbids. */
export const test = base.extend({
  context: async ({ context, baseURL }, use) => {
    await context.addCookies([{ name: 'qc_case', value: randomUUID(), url: baseURL ?? '' }])
    await skipIntroductions(context)
    const violations: string[] = []
    context.on('console', message => {
      if (message.text().includes('Content Security Policy')) violations.push(message.text())
    })
    await use(context)
    expect(violations).toEqual([])
  },
})

interface SignIn {
  as?: UserRole
  password?: string
}

/** On the sign-in page; as an administrator unless the test wants another role. */
export async function signIn(
  page: Page,
  { as = 'admin', password = 'a-long-password' }: SignIn = {},
): Promise<void> {
  await page.getByLabel('账号', { exact: true }).fill(ACCOUNTS[as])
  await page.getByLabel('密码', { exact: true }).fill(password)
  await page.getByRole('button', { name: '登录', exact: true }).click()
}

/**
 * The backend answers as slowly as a model does, so that an answer can be met half-way; with a lower speed it
 * is still half-way when a busy machine gets there.
 */
export async function answerSlowly(page: Page, baseURL: string | undefined, speed = 1): Promise<void> {
  await page.context().addCookies([{ name: 'qc_speed', value: String(speed), url: baseURL ?? '' }])
}

/** The backend takes the access token no more, or the whole sign-in. */
export async function expire(page: Page, what: 'access' | 'session'): Promise<void> {
  await page.request.get(`/app/test/expire?what=${what}`, { failOnStatusCode: true })
}
