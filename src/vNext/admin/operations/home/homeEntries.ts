import { ADMIN_NAV_ITEMS, type AdminNavItem, type AdminPath } from '../../frame/navItems'

interface EntryGroup {
  /** A text key. */
  readonly label: string
  readonly entries: readonly AdminNavItem[]
}

const group = (label: string, paths: readonly AdminPath[]): EntryGroup => ({
  label,
  entries: paths.flatMap(path => ADMIN_NAV_ITEMS.filter(item => item.path === path)),
})

/** The ways from the home to the other pages, by what they are about. */
export const ADMIN_HOME_ENTRY_GROUPS: readonly EntryGroup[] = [
  group('用户', ['/admin/users', '/admin/invites', '/admin/usage']),
  group('运营', [
    '/admin/model-health',
    '/admin/models',
    '/admin/model-groups',
    '/admin/video-samples',
    '/admin/announcements',
    '/admin/notices',
    '/admin/suggestions',
    '/admin/feedback',
  ]),
  group('资金', ['/admin/codes', '/admin/ledger']),
  group('安全', ['/admin/content-monitor', '/admin/anomalies', '/admin/audit', '/admin/account-erasure']),
  group('系统', ['/admin/web-search']),
]
