import { ACCOUNT_PAGES } from '../../account/pages'
import { ADMIN_LAYOUT, ADMIN_PAGES } from '../../admin/pages'
import { CHAT_PAGES } from '../../chat/pages'
import { claimFailure } from '../../core/diagnostics/missingPart'
import { loadPageTexts } from '../../core/i18n/translate'
import { ROLEPLAY_PAGES } from '../../roleplay/pages'
import { STUDIO_PAGES } from '../../studio/pages'
import { WALLET_PAGES } from '../../wallet/pages'
import type { RoutePath } from '../kit/routing/routeInfo'
import type { PartSource } from '../kit/ui/LazyPart'

type Pages<Path extends RoutePath> = Readonly<Record<Path, PartSource<object>>>

/** Each wing lists its own; a route without a page is an error here. */
const PAGES: Pages<RoutePath> = {
  ...withTexts({
    ...ACCOUNT_PAGES,
    ...ADMIN_PAGES,
    ...ROLEPLAY_PAGES,
    ...STUDIO_PAGES,
    ...WALLET_PAGES,
  }),
  // The texts of the first pages come with the application.
  ...CHAT_PAGES,
  '/login': ACCOUNT_PAGES['/login'],
  '/register': ACCOUNT_PAGES['/register'],
  '/reset-password': ACCOUNT_PAGES['/reset-password'],
}

/** The same pages, each of which is there once its texts are. */
function withTexts<Path extends RoutePath>(pages: Pages<Path>): Pages<Path> {
  const sources = Object.entries<PartSource<object>>(pages).map(([path, page]) => {
    let hasTexts = false
    const source: PartSource<object> = {
      loaded: () => (hasTexts ? page.loaded() : null),
      async preload() {
        await Promise.all([page.preload(), loadPageTexts().catch(reportLater)])
        hasTexts = true
      },
    }
    return [path, source]
  })
  return Object.fromEntries(sources)
}

/** Whoever opens the page deals with it. */
function reportLater(failure: unknown): never {
  claimFailure(failure)
  throw failure
}

export const pageAt = (path: RoutePath): PartSource<object> => PAGES[path]

export const isAdminPath = (path: string) => path === '/admin' || path.startsWith('/admin/')

/** Fetches a page with what stands around it. Should it fail, it is fetched, and its failure reported, when it is shown. */
export function preloadPage(path: RoutePath): Promise<unknown> {
  return Promise.allSettled([pageAt(path).preload(), isAdminPath(path) && ADMIN_LAYOUT.preload()])
}
