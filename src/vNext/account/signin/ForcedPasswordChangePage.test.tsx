// @vitest-environment jsdom
import { expect, it, vi } from 'vitest'
import type { User } from '../../core/api/types'
import { demoAuthResult, demoUser } from '../../core/demo/session'
import { createMemorySessionStore } from '../../core/session/memory'
import { openTestPart } from '../../testing/openTestPart'
import { ForcedPasswordChangePage } from './ForcedPasswordChangePage'

it.each([
  ['keeps the user, whose sign-in was renewed on the way', demoUser.id, '新密码已生效'],
  ['leaves another account alone', 'other', '新密码已生效，请用新密码重新登录'],
])('a new password %s', async (_, signedInMeanwhile, told) => {
  const session = createMemorySessionStore({
    ...demoAuthResult,
    user: { ...demoUser, mustChangePassword: true },
  })
  const logout = vi.fn(async () => {})
  const changePassword = async () => {
    const user: User = { ...demoUser, id: signedInMeanwhile, mustChangePassword: true }
    await session.save({ ...demoAuthResult, user })
    return { ...demoUser, mustChangePassword: false, revokedSessions: 0 }
  }
  const auth = { logout, changePassword }
  const { type, click, until } = await openTestPart(<ForcedPasswordChangePage />, { auth }, { session })
  await type('临时密码', 'temporary-one')
  await type('新密码', 'new-password')
  await type('确认新密码', 'new-password')
  await click('设置新密码')
  await until(told)
  expect(session.getUser()).toMatchObject({
    id: signedInMeanwhile,
    mustChangePassword: signedInMeanwhile !== demoUser.id,
  })
  expect(logout).not.toHaveBeenCalled()
})
