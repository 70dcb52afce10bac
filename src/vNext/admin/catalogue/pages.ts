import type { RoutePath } from '../../shell/routing/routeInfo'
import type { PartSource } from '../../shell/ui/LazyPart'

/** What is sold: models, their groups and health, web search. */
export const CATALOGUE_PAGES = {} as const satisfies Partial<Record<RoutePath, PartSource<object>>>
