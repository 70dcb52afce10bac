import type { QichuanApi } from '../../../core/api/QichuanApi'
import type { AdminUser } from '../../../core/api/types'
import { findInPages } from '../../shared/findInPages'

/** The user as the backend has them now, or else as they are known here. */
export const readUser = async (admin: QichuanApi['admin'], user: AdminUser): Promise<AdminUser> =>
  (await findInPages(cursor => admin.users({ query: user.email, cursor }), user.id)) ?? user
