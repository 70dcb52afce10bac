import { isWebSignedOut, readAuthEpoch } from '../../core/session/web'
import { IS_DEMO } from '../../core/settings'
import { deviceStorage } from '../../core/storage/safe'

/** As wide as the console needs it. */
const HAS_NAVIGATION = '(min-width: 1024px)'

/**
 * Asks for the files of the page that this visit most likely begins with, while what draws is still on its way:
 * together with it they would hold it up on a slow line. Whoever has signed in here comes back to the address;
 * everybody else begins with the sign-in form. A wrong guess costs bytes, nothing else.
 */
export function fetchFirstPage(): void {
  // Only builds name the files: scripts/fetchStartTogether.ts.
  const names = document.querySelector<HTMLMetaElement>('meta[name="first-pages"]')?.content ?? '{}'
  const files = new Map<string, readonly string[]>(Object.entries(JSON.parse(names)))
  const isKnown = IS_DEMO || (readAuthEpoch(deviceStorage) > 0 && !isWebSignedOut(deviceStorage))
  const path = isKnown ? location.hash.slice(1).split('?')[0] || '/chat' : '/login'
  const hasNavigation = path === '/chat' && matchMedia(HAS_NAVIGATION).matches
  for (const href of [...(files.get(path) ?? []), ...((hasNavigation && files.get('navigation')) || [])]) {
    const kind = href.endsWith('.css') ? { rel: 'preload', as: 'style' } : { rel: 'modulepreload' }
    const link = { ...kind, crossOrigin: '', fetchPriority: 'low', href }
    document.head.append(Object.assign(document.createElement('link'), link))
  }
}
