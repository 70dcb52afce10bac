import type { RoutePath } from '../../shell/routing/routeInfo'
import { lazyPart, type PartSource } from '../../shell/ui/LazyPart'

/** What users see and say: monitoring, audit, erasure, messages, feedback, samples, role-play. */
export const SAFETY_PAGES = {
  '/admin/roleplay': lazyPart(() => import('./roleplay/AdminRoleplayPage'), 'AdminRoleplayPage'),
} as const satisfies Partial<Record<RoutePath, PartSource<object>>>
