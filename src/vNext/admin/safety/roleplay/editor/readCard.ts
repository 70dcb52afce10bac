import type { QichuanApi } from '../../../../core/api/QichuanApi'
import type { AdminRoleCard } from '../../../../core/api/types'
import { findInPages } from '../../../shared/findInPages'

/** The card as it is now: found by its name, or among all where it has another one by now. */
export const readCard = async (
  admin: QichuanApi['admin'],
  { id, type, name }: AdminRoleCard,
): Promise<AdminRoleCard | undefined> =>
  (name && (await findInPages(cursor => admin.roleplayCards(type, { q: name, cursor }), id))) ||
  findInPages(cursor => admin.roleplayCards(type, { cursor }), id)
