import type { RoutePath } from '../routing/routeInfo'
import { lazyPart, type PartSource } from '../ui/LazyPart'

// Areas that are not built yet share one page.
const pending = lazyPart(() => import('./PendingPage'), 'PendingPage')

/** The page of every route, each a chunk of its own. */
export const PAGES = {
  '/login': lazyPart(() => import('../../account/signin/LoginPage'), 'LoginPage'),
  '/register': lazyPart(() => import('../../account/signin/RegisterPage'), 'RegisterPage'),
  '/reset-password': lazyPart(() => import('../../account/signin/ResetPasswordPage'), 'ResetPasswordPage'),
  '/account-erasure-receipt': pending,

  '/chat': lazyPart(() => import('../../chat/ChatScreen'), 'ChatScreen'),
  '/scenes': lazyPart(() => import('../../chat/scenes/ScenesPage'), 'ScenesPage'),
  '/images': pending,
  '/videos': pending,
  '/roles': pending,
  '/tavern': lazyPart(() => import('../../chat/TavernScreen'), 'TavernScreen'),
  '/xuanxue': pending,

  '/overview': pending,
  '/dashboard': pending,
  '/wallet': pending,
  '/wallet/transactions': pending,
  '/wallet/recharge': pending,
  '/wallet/orders': pending,
  '/usage': pending,
  '/keys': pending,
  '/leaderboard': pending,

  '/me': pending,
  '/me/memory': pending,
  '/me/erasure': pending,
  '/feedback': pending,
  '/announcements': pending,

  '/admin': pending,
  '/admin/users': pending,
  '/admin/usage': pending,
  '/admin/codes': pending,
  '/admin/invites': pending,
  '/admin/ledger': pending,
  '/admin/checkin': pending,
  '/admin/presets': pending,
  '/admin/models': pending,
  '/admin/model-groups': pending,
  '/admin/model-health': pending,
  '/admin/web-search': pending,
  '/admin/account-erasure': pending,
  '/admin/anomalies': pending,
  '/admin/audit': pending,
  '/admin/content-monitor': pending,
  '/admin/announcements': pending,
  '/admin/notices': pending,
  '/admin/feedback': pending,
  '/admin/suggestions': pending,
  '/admin/video-samples': pending,
  '/admin/roleplay': pending,
} as const satisfies Record<RoutePath, PartSource<object>>

/** Shown in place of every page until the user has chosen a password of their own. */
export const ForcedPasswordChangePage = lazyPart(
  () => import('../../account/signin/ForcedPasswordChangePage'),
  'ForcedPasswordChangePage',
)
