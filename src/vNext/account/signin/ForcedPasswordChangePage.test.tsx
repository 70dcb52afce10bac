// @vitest-environment jsdom
import { expect, it, vi } from 'vitest'
import type { User } from '../../core/api/types'
import { demoAuthResult, demoUser } from '../../core/demo/session'
import { createNetworkError } from '../../core/errors'
import { createMemorySessionStore } from '../../core/session/memory'
import { openTestPart, type TestPage } from '../../testing/openTestPart'
import { ForcedPasswordChangePage } from './ForcedPasswordChangePage'

async function changePassword({ type, click }: Pick<TestPage, 'type' | 'click'>) {
  await type('临时密码', 'temporary-one')
  await type('新密码', 'new-password')
  await type('确认新密码', 'new-password')
  await click('设置新密码')
}

it('a change whose answer was lost is known by the user’s record', async () => {
  const forced = { ...demoUser, mustChangePassword: true }
  const me = vi.fn(async () => forced)
  const auth = { me, changePassword: () => Promise.reject(createNetworkError()) }
  const session = createMemorySessionStore({ ...demoAuthResult, user: forced })
  const page = await openTestPart(<ForcedPasswordChangePage />, { auth }, { session })
  await changePassword(page)
  expect(page.text()).toContain('再试一次也只会生效一次')
  me.mockResolvedValue({ ...forced, mustChangePassword: false })
  await page.click('设置新密码')
  expect(page.toasts()).toEqual(['新密码已生效'])
  expect(session.getUser()?.mustChangePassword).toBe(false)
})

it.each([
  ['keeps the user, whose sign-in was renewed on the way', demoUser.id, '新密码已生效'],
  ['leaves another account alone', 'other', '新密码已生效，请用新密码重新登录'],
])('a new password %s', async (_, signedInMeanwhile, told) => {
  const session = createMemorySessionStore({
    ...demoAuthResult,
    user: { ...demoUser, mustChangePassword: true },
  })
  const logout = vi.fn(async () => {})
  const renewAndChange = async () => {
    const user: User = { ...demoUser, id: signedInMeanwhile, mustChangePassword: true }
    await session.save({ ...demoAuthResult, user })
    return { ...demoUser, mustChangePassword: false, revokedSessions: 0 }
  }
  const auth = { logout, changePassword: renewAndChange }
  const page = await openTestPart(<ForcedPasswordChangePage />, { auth }, { session })
  await changePassword(page)
  await page.until(told)
  expect(session.getUser()).toMatchObject({
    id: signedInMeanwhile,
    mustChangePassword: signedInMeanwhile !== demoUser.id,
  })
  expect(logout).not.toHaveBeenCalled()
})
