import { ACCOUNT_PAGES } from '../../account/pages'
import { ADMIN_PAGES } from '../../admin/pages'
import { CHAT_PAGES } from '../../chat/pages'
import { ROLEPLAY_PAGES } from '../../roleplay/pages'
import { STUDIO_PAGES } from '../../studio/pages'
import { WALLET_PAGES } from '../../wallet/pages'
import type { RoutePath } from '../routing/routeInfo'
import { lazyPart, type PartSource } from '../ui/LazyPart'

const PAGES: Partial<Record<RoutePath, PartSource<object>>> = {
  ...ACCOUNT_PAGES,
  ...ADMIN_PAGES,
  ...CHAT_PAGES,
  ...ROLEPLAY_PAGES,
  ...STUDIO_PAGES,
  ...WALLET_PAGES,
}

const PendingPage = lazyPart(() => import('./PendingPage'), 'PendingPage')

/** The page of a route, as its wing lists it. */
export const pageAt = (path: RoutePath): PartSource<object> => PAGES[path] ?? PendingPage
