import type { UserRole } from '../../src/vNext/core/api/types'

/**
 * Who can sign in to the test server, with any password: the demo's user in three roles. What belongs to the
 * one belongs to the others, so that a test can ask for something as a user and grant it as an administrator.
 */
export const ACCOUNTS = {
  admin: 'linzhou@example.com',
  operator: 'operator@example.com',
  user: 'reader@example.com',
} as const satisfies Record<UserRole, string>

/** A sign-in with this password finds an account whose password an administrator has reset. */
export const TEMPORARY_PASSWORD = 'temporary-2027'

/** Unknown addresses belong to the administrator. */
export function roleOf(email: unknown): UserRole {
  if (email === ACCOUNTS.operator) return 'operator'
  return email === ACCOUNTS.user ? 'user' : 'admin'
}
