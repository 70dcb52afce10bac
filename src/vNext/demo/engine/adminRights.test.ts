import { expect, test } from 'vitest'
import type { QichuanApi } from '../../core/api/QichuanApi'
import type { UserRole } from '../../core/api/types'
import { demoRoleFrom } from '../../core/demo/session'
import { createMockQichuanApi } from '../index'
import { createDemoState } from '../state/create'
import { createStillClock } from './clock'
import { adminForbiddenError } from './errors'

const CALLS: readonly [string, UserRole[], (api: QichuanApi) => Promise<unknown>][] = [
  ['reads the home figures', ['operator', 'admin'], api => api.admin.overview()],
  ['notes something about a user', ['operator', 'admin'], api => api.admin.setUserNote('u-demo-01', '熟客')],
  ['reads the recharge codes', ['admin'], api => api.admin.rechargeCodeBatches()],
  ['suspends a user', ['admin'], api => api.admin.updateUserStatus('u-demo-01', 'suspended')],
  [
    'asks to be erased',
    ['user'],
    api => api.accountErasure.request({ currentPassword: 'x', acknowledgeRetention: true }, 'key'),
  ],
]

test.each(CALLS)('%s: %j', async (_what, allowed, call) => {
  for (const role of ['user', 'operator', 'admin'] as const) {
    const clock = createStillClock()
    const state = createDemoState(clock.now())
    state.me = { ...state.me, role }
    const api = createMockQichuanApi({ clock, state })
    await api.auth.login({ email: 'someone@example.com', password: 'x' })
    const before = structuredClone(state.adminUsers)
    const isRefused = await call(api).then(
      () => false,
      () => true,
    )
    expect(isRefused, role).toBe(!allowed.includes(role))
    if (isRefused) expect(state.adminUsers).toEqual(before)
  }
})

test('a refusal waits as a read does and says why', async () => {
  const clock = createStillClock()
  const state = createDemoState(clock.now())
  state.me = { ...state.me, role: 'user' }
  await expect(createMockQichuanApi({ clock, state }).admin.users()).rejects.toEqual(adminForbiddenError())
  expect(clock.waits).toEqual([400])
})

test.each([
  ['', 'admin'],
  ['?lang=en&role=operator', 'operator'],
  ['?role=owner', 'admin'],
])('the address "%s" opens the demo as %s', (search, role) => expect(demoRoleFrom(search)).toBe(role))
