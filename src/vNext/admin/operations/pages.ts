import type { RoutePath } from '../../shell/kit/routing/routeInfo'
import { lazyPart, type PartSource } from '../../shell/kit/ui/LazyPart'

/** Users and their money: home, users, usage, ledger, codes, invitations, check-in, presets. */
export const OPERATIONS_PAGES = {
  '/admin': lazyPart(() => import('./home/AdminHomePage'), 'AdminHomePage'),
  '/admin/users': lazyPart(() => import('./users/AdminUsersPage'), 'AdminUsersPage'),
  '/admin/codes': lazyPart(() => import('./codes/AdminCodesPage'), 'AdminCodesPage'),
  '/admin/invites': lazyPart(() => import('./invites/AdminInvitesPage'), 'AdminInvitesPage'),
  '/admin/presets': lazyPart(() => import('./presets/AdminPresetsPage'), 'AdminPresetsPage'),
  '/admin/checkin': lazyPart(() => import('./checkin/AdminCheckinPage'), 'AdminCheckinPage'),
  '/admin/usage': lazyPart(() => import('./usage/AdminUsagePage'), 'AdminUsagePage'),
  '/admin/ledger': lazyPart(() => import('./ledger/AdminLedgerPage'), 'AdminLedgerPage'),
} as const satisfies Partial<Record<RoutePath, PartSource<object>>>
