import type { QichuanApi } from '../../../core/api/QichuanApi'
import type { AdminUser } from '../../../core/api/types'
import { findInPages } from '../../shared/findInPages'

/** The user as the backend has them now: found by what they were called, or among all where they have changed it. */
export async function readUser(
  admin: QichuanApi['admin'],
  { id, email, displayName }: AdminUser,
): Promise<AdminUser | undefined> {
  for (const query of [email, displayName ?? undefined, undefined]) {
    const found = await findInPages(cursor => admin.users({ query, cursor }), id)
    if (found) return found
  }
}
