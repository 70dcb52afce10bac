import { useEffect } from 'react'
import { ForcedPasswordChangePage } from '../../account/pages'
import { isNativeApp } from '../../core/device/platform'
import { ConsoleNav } from '../frames/Frame'
import { frameFor } from '../frames/frameFor'
import { whenIdle } from '../kit/device/timing'
import { parseHashRoute } from '../kit/routing/route'
import { isProtectedPath, isRoutePath, type RoutePath } from '../kit/routing/routeInfo'
import { WIDE_LAYOUT_QUERY } from '../kit/routing/wideLayout'
import { preloadPage } from './pages'

// The ones that people open next; the admin console and rare pages load when asked for.
const LIKELY_NEXT: readonly RoutePath[] = [
  '/chat',
  '/me',
  '/wallet',
  '/images',
  '/videos',
  '/roles',
  '/tavern',
  '/usage',
  '/keys',
  '/overview',
]

/** Fetches the page that the start leads to, and the navigation beside it. */
export function preloadFirstPage(isSignedIn: boolean, mustChangePassword = false): Promise<unknown> {
  if (mustChangePassword) return Promise.allSettled([ForcedPasswordChangePage.preload()])
  const { path } = parseHashRoute(location.hash)
  const wanted = isRoutePath(path) ? path : '/chat'
  const first = isSignedIn || !isProtectedPath(wanted) ? wanted : '/login'
  const frame = frameFor(first, { isWide: matchMedia(WIDE_LAYOUT_QUERY).matches, isNative: isNativeApp() })
  return Promise.allSettled([preloadPage(first), frame?.layout === 'console' && ConsoleNav.preload()])
}

/** Fetches the likely next pages while the browser has nothing better to do. */
export function usePagesAhead(enabled: boolean, isSignedIn: boolean): void {
  useEffect(() => {
    if (!enabled || savesData()) return
    let cancelled = false
    // Whoever signs in comes to the chat.
    const waiting = isSignedIn ? [...LIKELY_NEXT] : LIKELY_NEXT.slice(0, 1)
    const fetchNext = async () => {
      const path = waiting.shift()
      if (!path || cancelled) return
      await preloadPage(path)
      whenIdle(fetchNext)
    }
    whenIdle(fetchNext)
    return () => {
      cancelled = true
    }
  }, [enabled, isSignedIn])
}

/** Fetches the page behind a link while the mouse button is still down. */
export function usePressedPage(): void {
  useEffect(() => {
    const fetchPressed = ({ target, pointerType, button }: PointerEvent) => {
      const link = target instanceof Element && target.closest<HTMLAnchorElement>('a[href^="#/"]')
      // A finger may only want to scroll.
      if (!link || pointerType !== 'mouse' || button !== 0) return
      const { path } = parseHashRoute(link.hash)
      if (isRoutePath(path)) void preloadPage(path)
    }
    document.addEventListener('pointerdown', fetchPressed)
    return () => document.removeEventListener('pointerdown', fetchPressed)
  }, [])
}

const savesData = () =>
  'connection' in navigator && (navigator.connection as { saveData?: boolean } | undefined)?.saveData === true
