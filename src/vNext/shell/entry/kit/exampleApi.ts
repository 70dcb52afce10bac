import type { QichuanApi } from '../../../core/api/QichuanApi'
import type { AdminUser } from '../../../core/api/types'
import { createMockQichuanApi } from '../../../demo'
import { pageByOffset } from '../../../demo/engine/paging'

const USER_COUNT = 2000

/** The demo backend with more users than one page holds. */
export function createExampleApi(): QichuanApi {
  const api = createMockQichuanApi()
  const users: QichuanApi['admin']['users'] = async ({ query = '', status, cursor, limit = 20 } = {}) => {
    const { items } = await api.admin.users()
    const all = Array.from({ length: USER_COUNT }, (_, index) => ({
      index,
      user: items[index % items.length],
    })).flatMap(({ index, user }) =>
      user ? [{ ...user, ...(index >= items.length && otherName(user, index)) }] : [],
    )
    const found = all.filter(
      user => `${user.displayName} ${user.email}`.includes(query) && (!status || user.status === status),
    )
    return pageByOffset(found, { cursor, limit })
  }
  return { ...api, admin: { ...api.admin, users } }
}

const otherName = ({ id, displayName }: AdminUser, index: number) => ({
  id: `${id}-${index}`,
  displayName: `${displayName} · ${index + 1}`,
})
