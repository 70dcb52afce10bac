import { markReturnToDrawer } from '../../../core/flags/handoffs'
import { closeSurface } from './backStack'
import { goUp, type RouteQuery, routeHref, sanitizeNextPath, signInHref } from './route'
import { routeInfo } from './routeInfo'

/** Where "back" leads from a page, or null where the caller decides. */
export function backTargetFor(path: string, query: RouteQuery): string | null {
  if (path === '/') return null
  if (path.startsWith('/admin/')) return '/admin'
  const route = routeInfo(path)
  if (!route) return '/chat'
  if (route.back === null || typeof route.back === 'string') return route.back
  const from = query.get('from') ?? ''
  return Object.hasOwn(route.back.from, from) ? (route.back.from[from] ?? null) : route.back.otherwise
}

// The chat page opens its drawer again when one comes back from these.
const CHAT_MODULES = ['/images', '/videos', '/roles', '/xuanxue']

/** The back button and the edge swipe: closes the newest surface, else goes up one page. */
export function runBackAction(path: string, query: RouteQuery): boolean {
  if (closeSurface()) return true
  const target = backTargetFor(path, query)
  if (target === null) return false

  if (CHAT_MODULES.includes(path)) markReturnToDrawer()
  document.documentElement.setAttribute('data-nav-dir', 'back')
  goUp(backHref(path, target, query))
  return true
}

function backHref(path: string, target: string, query: RouteQuery): string {
  const next = target === '/login' ? sanitizeNextPath(query.get('next')) : null
  if (next) return signInHref(target, next)
  const keepsOrigin = target === '/wallet' && path.startsWith('/wallet/')
  return routeHref(target, { from: keepsOrigin ? query.get('from') : null })
}
