import type { RoutePath } from '../shell/kit/routing/routeInfo'
import { lazyPart, type PartSource } from '../shell/kit/ui/LazyPart'

/** The pages of this wing, each a chunk of its own. */
export const ROLEPLAY_PAGES = {
  '/roles': lazyPart(() => import('./hall/RoleplayHallPage'), 'RoleplayHallPage'),
  '/xuanxue': lazyPart(() => import('./divination/XuanxueHallPage'), 'XuanxueHallPage'),
} as const satisfies Partial<Record<RoutePath, PartSource<object>>>
