import type { RoutePath } from '../shell/kit/routing/routeInfo'
import { lazyPart, type PartSource } from '../shell/kit/ui/LazyPart'

/** The pages of this wing, each a chunk of its own. */
export const CHAT_PAGES = {
  '/chat': lazyPart(() => import('./ChatScreen'), 'ChatScreen'),
  '/scenes': lazyPart(() => import('./scenes/ScenesPage'), 'ScenesPage'),
  '/tavern': lazyPart(() => import('./TavernScreen'), 'TavernScreen'),
} as const satisfies Partial<Record<RoutePath, PartSource<object>>>
