import { type AuthResult, type DeviceSession, USER_ROLES, type User, type UserRole } from '../api/types'

/** The role that the address asks for: `/?role=operator#/admin`. It stands before the "#", so that it stays. */
export function demoRoleFrom(search: string): UserRole {
  const wanted = new URLSearchParams(search).get('role')
  return USER_ROLES.find(role => role === wanted) ?? 'admin'
}

/** An administrator unless the address says otherwise, so that the demo opens the admin console too. */
export const demoUser: User = {
  id: '7b1f0c52-3d84-4c6e-9a17-5e2d90b4c807',
  email: 'demo07@example.com',
  memberNo: '00007',
  displayName: '内测用户 07',
  avatarUrl: null,
  // Without an effect, so that a live build leaves the user out.
  role: /* @__PURE__ */ demoRoleFrom(globalThis.location?.search ?? ''),
  status: 'active',
  createdAt: '2026-06-28T09:00:00+08:00',
}

const currentSession: DeviceSession = {
  id: 'c2a9d6e4-81f3-4b57-8e0c-16f7a3b25d90',
  deviceName: 'Chrome · macOS',
  ipHint: null,
  current: true,
  createdAt: '2026-07-13T08:00:00+08:00',
  lastSeenAt: '2026-07-13T08:40:00+08:00',
}

/** The sign-in that a demo page starts with; nothing checks the two tokens. */
export const demoAuthResult: AuthResult = {
  accessToken: 'stub-signin-value',
  refreshToken: 'stub-renewal-value',
  expiresIn: 900,
  session: currentSession,
  user: demoUser,
}
