import { ACCOUNT_PAGES } from '../../account/pages'
import { ADMIN_LAYOUT, ADMIN_PAGES } from '../../admin/pages'
import { CHAT_PAGES } from '../../chat/pages'
import { ROLEPLAY_PAGES } from '../../roleplay/pages'
import { STUDIO_PAGES } from '../../studio/pages'
import { WALLET_PAGES } from '../../wallet/pages'
import type { RoutePath } from '../kit/routing/routeInfo'
import type { PartSource } from '../kit/ui/LazyPart'

/** Each wing lists its own; a route without a page is an error here. */
const PAGES: Readonly<Record<RoutePath, PartSource<object>>> = {
  ...ACCOUNT_PAGES,
  ...ADMIN_PAGES,
  ...CHAT_PAGES,
  ...ROLEPLAY_PAGES,
  ...STUDIO_PAGES,
  ...WALLET_PAGES,
}

export const pageAt = (path: RoutePath): PartSource<object> => PAGES[path]

export const isAdminPath = (path: string) => path === '/admin' || path.startsWith('/admin/')

/** Fetches a page with what stands around it. Should it fail, it is fetched, and its failure reported, when it is shown. */
export function preloadPage(path: RoutePath): Promise<unknown> {
  return Promise.allSettled([pageAt(path).preload(), isAdminPath(path) && ADMIN_LAYOUT.preload()])
}
