import type { RoutePath } from '../../shell/kit/routing/routeInfo'
import { lazyPart, type PartSource } from '../../shell/kit/ui/LazyPart'

/** What is sold: models, their groups and health, web search. */
export const CATALOGUE_PAGES = {
  '/admin/models': lazyPart(() => import('./models/AdminModelsPage'), 'AdminModelsPage'),
  '/admin/model-groups': lazyPart(() => import('./groups/AdminModelGroupsPage'), 'AdminModelGroupsPage'),
  '/admin/model-health': lazyPart(() => import('./health/AdminModelHealthPage'), 'AdminModelHealthPage'),
  '/admin/web-search': lazyPart(() => import('./webSearch/AdminWebSearchPage'), 'AdminWebSearchPage'),
} as const satisfies Partial<Record<RoutePath, PartSource<object>>>
