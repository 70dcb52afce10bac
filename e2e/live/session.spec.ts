import { ACCOUNTS, TEMPORARY_PASSWORD } from '../server/accounts'
import { expect, expire, signIn, test } from './fixtures'

test('a sign-in leads back to the wanted page, survives a reload and ends in every tab', async ({
  page,
  context,
}) => {
  await page.goto('/#/wallet')
  await expect(page).toHaveURL(/#\/login\?next=%2Fwallet$/)
  await signIn(page)
  await expect(page).toHaveURL(/#\/wallet$/)

  await page.reload()
  await expect(page.getByRole('navigation', { name: '控制台导航' })).toBeVisible()
  await expect(page).toHaveURL(/#\/wallet$/)

  const secondTab = await context.newPage()
  await secondTab.goto('/#/usage')
  await expect(secondTab.getByText(ACCOUNTS.admin)).toBeVisible()

  await page.getByRole('button', { name: '退出', exact: true }).click()
  await page.getByRole('button', { name: '退出登录', exact: true }).click()
  await expect(page).toHaveURL(/#\/login/)
  await expect(secondTab).toHaveURL(/#\/login\?next=%2Fusage$/)
  await expect(secondTab.getByText('登录状态已过期')).toBeHidden()
})

test('after an expiry one sign-in brings every tab back to its page', async ({ page, context }) => {
  await page.goto('/#/login')
  await signIn(page)
  await expect(page).toHaveURL(/#\/chat$/)
  await expire(page, 'session')
  const secondTab = await context.newPage()
  await secondTab.goto('/#/usage')
  await expect(secondTab).toHaveURL(/#\/login/)
  await page.goto('/#/wallet')
  await expect(page).toHaveURL(/#\/login/)
  await signIn(page)
  await expect(page).toHaveURL(/#\/wallet$/)
  await expect(secondTab).toHaveURL(/#\/usage$/)
})

test('a tab that misses the news of a sign-in or a sign-out finds it on the device', async ({
  page,
  context,
}) => {
  const secondTab = await context.newPage()
  await secondTab.addInitScript(() => Reflect.deleteProperty(window, 'BroadcastChannel'))
  await secondTab.goto('/#/usage')
  await expect(secondTab).toHaveURL(/#\/login/)
  await page.goto('/#/login')
  await signIn(page)
  await expect(secondTab).toHaveURL(/#\/usage$/)

  await page.goto('/#/wallet')
  await page.getByRole('button', { name: '退出', exact: true }).click()
  await page.getByRole('button', { name: '退出登录', exact: true }).click()
  await expect(secondTab).toHaveURL(/#\/login\?next=%2Fusage$/)
})

test('a sign-out after the access token ran out leaves nobody a way back in', async ({ page }) => {
  await page.goto('/#/wallet')
  await signIn(page)
  await expect(page).toHaveURL(/#\/wallet$/)
  await expire(page, 'access')
  await page.getByRole('button', { name: '退出', exact: true }).click()
  await page.getByRole('button', { name: '退出登录', exact: true }).click()
  await expect(page).toHaveURL(/#\/login/)
  const renewal = await page.request.post('/app/v1/auth/refresh', {
    headers: { 'X-Qichuan-Session': 'cookie' },
    data: {},
  })
  expect(renewal.status()).toBe(401)
})

test('an account with a temporary password gets a new one before anything else', async ({ page }) => {
  await page.goto('/#/login')
  await signIn(page, { password: TEMPORARY_PASSWORD })
  await expect(page.getByRole('heading', { name: '设置新密码' })).toBeVisible()
  await page.goto('/#/wallet')
  await expect(page.getByRole('heading', { name: '设置新密码' })).toBeVisible()

  await page.getByLabel('临时密码').fill(TEMPORARY_PASSWORD)
  await page.getByLabel('新密码', { exact: true }).fill('river-川流不息-2027')
  await page.getByLabel('确认新密码').fill('river-川流不息-2027x')
  await page.getByRole('button', { name: '设置新密码' }).click()
  await expect(page.getByRole('alert')).toHaveText('两次输入的新密码不一致')
  await page.getByLabel('确认新密码').fill('river-川流不息-2027')
  await page.getByRole('button', { name: '设置新密码' }).click()
  await expect(page.getByText('新密码已生效')).toBeVisible()
  await expect(page.getByRole('heading', { name: '钱包' })).toBeVisible()
})

test('a password reset says that it worked, though it signs this device out', async ({ page }) => {
  await page.goto('/#/login')
  await signIn(page)
  await expect(page).toHaveURL(/#\/chat$/)
  await page.goto('/#/reset-password')

  await page.getByRole('button', { name: '重置密码' }).click()
  await expect(page.getByRole('alert')).toHaveCount(3)

  await page.getByLabel('邮箱', { exact: true }).fill('Linzhou@Example.com')
  await page.getByRole('button', { name: '获取验证码' }).click()
  await expect(page.getByText(/10 分钟内有效/)).toBeVisible()
  await expect(page.getByRole('button', { name: /s 后重发/ })).toBeDisabled()
  await page.getByLabel('邮箱验证码').fill('000000')
  await page.getByLabel('新密码', { exact: true }).fill('river-川流不息-2027')
  await page.getByLabel('确认新密码').fill('river-川流不息-2027')
  await page.getByRole('button', { name: '重置密码' }).click()
  await expect(page.getByText(/验证码不正确/)).toBeVisible()
  await page.getByLabel('邮箱验证码').fill('908172')
  await page.getByRole('button', { name: '重置密码' }).click()
  await expect(page.getByText('新密码已生效，所有设备均已退出登录。')).toBeVisible()
  await page.getByRole('button', { name: '用新密码登录' }).click()
  await expect(page).toHaveURL(/#\/login/)
})

test('registration marks the field that the backend refuses, then signs in', async ({ page }) => {
  await page.goto('/#/register?invite=QC-WRONG-0001&next=%2Fkeys')
  await expect(page.getByText('邀请码已从链接自动填入，可直接注册')).toBeVisible()
  await page.getByLabel('邮箱', { exact: true }).fill('newcomer@example.com')
  await page.getByLabel('邮箱验证码').fill('908172')
  await page.getByLabel('密码', { exact: true }).fill('river-川流不息-2027')
  await page.getByLabel('确认密码').fill('river-川流不息-2027')
  await page.getByLabel(/我已阅读并同意/).check()
  await page.getByRole('button', { name: '注册并登录' }).click()
  await expect(page.getByRole('alert')).toHaveText('邀请码无效或已被使用')
  await page.getByLabel('邀请码').fill('QC-GUESTS-4817')
  await page.getByRole('button', { name: '注册并登录' }).click()
  await expect(page).toHaveURL(/#\/keys$/)
})

test('without a connection the start waits for the network and keeps what is on the device', async ({
  page,
}) => {
  await page.goto('/#/login')
  await signIn(page)
  await expect(page).toHaveURL(/#\/chat$/)
  await page.evaluate(() => localStorage.setItem('qc.vnext.pagecache.v1.someone.wallet', '{}'))
  await page.route('**/app/v1/**', route => route.abort('connectionrefused'))
  await page.reload()
  await expect(page.getByText('网络没连上')).toBeVisible()
  expect(await page.evaluate(() => localStorage.getItem('qc.vnext.pagecache.v1.someone.wallet'))).toBe('{}')

  await page.unroute('**/app/v1/**')
  await page.getByRole('button', { name: '重新载入' }).click()
  await expect(page.getByRole('navigation', { name: '控制台导航' })).toBeVisible()
})
