import type { RoutePath } from '../shell/kit/routing/routeInfo'
import { lazyPart, type PartSource } from '../shell/kit/ui/LazyPart'

/** The pages of this wing, each a chunk of its own. */
export const ACCOUNT_PAGES = {
  '/login': lazyPart(() => import('./signin/LoginPage'), 'LoginPage'),
  '/register': lazyPart(() => import('./signin/RegisterPage'), 'RegisterPage'),
  '/reset-password': lazyPart(() => import('./signin/ResetPasswordPage'), 'ResetPasswordPage'),
  '/me': lazyPart(() => import('./me/MePage'), 'MePage'),
  '/me/memory': lazyPart(() => import('./memory/MemoryPage'), 'MemoryPage'),
  '/me/erasure': lazyPart(() => import('./erasure/AccountErasurePage'), 'AccountErasurePage'),
  '/account-erasure-receipt': lazyPart(() => import('./erasure/ErasureReceiptPage'), 'ErasureReceiptPage'),
  '/feedback': lazyPart(() => import('./feedback/FeedbackPage'), 'FeedbackPage'),
  '/announcements': lazyPart(() => import('./inbox/MessageCenterPage'), 'MessageCenterPage'),
} as const satisfies Partial<Record<RoutePath, PartSource<object>>>

/** Shown in place of every page until the user has chosen a password of their own. */
export const ForcedPasswordChangePage = lazyPart(
  () => import('./signin/ForcedPasswordChangePage'),
  'ForcedPasswordChangePage',
)
