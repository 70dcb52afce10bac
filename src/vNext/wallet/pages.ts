import type { RoutePath } from '../shell/kit/routing/routeInfo'
import { lazyPart, type PartSource } from '../shell/kit/ui/LazyPart'

/** The pages of this wing, each a chunk of its own. */
export const WALLET_PAGES = {
  '/wallet': lazyPart(() => import('./money/balance/WalletPage'), 'WalletPage'),
  '/wallet/transactions': lazyPart(
    () => import('./money/ledger/WalletTransactionsPage'),
    'WalletTransactionsPage',
  ),
  '/wallet/recharge': lazyPart(() => import('./money/payment/RechargePage'), 'RechargePage'),
  '/wallet/orders': lazyPart(() => import('./money/orders/RechargeOrdersPage'), 'RechargeOrdersPage'),
  '/keys': lazyPart(() => import('./keys/ApiKeysPage'), 'ApiKeysPage'),
  '/usage': lazyPart(() => import('./usage/UsagePage'), 'UsagePage'),
  '/overview': lazyPart(() => import('./console/ConsoleOverviewPage'), 'ConsoleOverviewPage'),
  '/dashboard': lazyPart(() => import('./console/ConsoleDashboardPage'), 'ConsoleDashboardPage'),
  '/leaderboard': lazyPart(() => import('./console/leaderboard/LeaderboardPage'), 'LeaderboardPage'),
} as const satisfies Partial<Record<RoutePath, PartSource<object>>>
