import type { RoutePath } from '../shell/routing/routeInfo'
import { lazyPart, type PartSource } from '../shell/ui/LazyPart'

/** The pages of this wing, each a chunk of its own. */
export const ACCOUNT_PAGES = {
  '/login': lazyPart(() => import('./signin/LoginPage'), 'LoginPage'),
  '/register': lazyPart(() => import('./signin/RegisterPage'), 'RegisterPage'),
  '/reset-password': lazyPart(() => import('./signin/ResetPasswordPage'), 'ResetPasswordPage'),
  '/me': lazyPart(() => import('./me/MePage'), 'MePage'),
} as const satisfies Partial<Record<RoutePath, PartSource<object>>>

/** Shown in place of every page until the user has chosen a password of their own. */
export const ForcedPasswordChangePage = lazyPart(
  () => import('./signin/ForcedPasswordChangePage'),
  'ForcedPasswordChangePage',
)
