import type { RoutePath } from '../shell/routing/routeInfo'
import type { PartSource } from '../shell/ui/LazyPart'

/** The pages of this wing, each a chunk of its own. */
export const STUDIO_PAGES = {} as const satisfies Partial<Record<RoutePath, PartSource<object>>>
