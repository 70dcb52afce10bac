import type { RoutePath } from '../../shell/kit/routing/routeInfo'
import { lazyPart, type PartSource } from '../../shell/kit/ui/LazyPart'

/** What users see and say: monitoring, audit, erasure, messages, feedback, samples, role-play. */
export const SAFETY_PAGES = {
  '/admin/content-monitor': lazyPart(
    () => import('./monitor/AdminContentMonitorPage'),
    'AdminContentMonitorPage',
  ),
  '/admin/announcements': lazyPart(
    () => import('./broadcast/AdminAnnouncementsPage'),
    'AdminAnnouncementsPage',
  ),
  '/admin/notices': lazyPart(() => import('./broadcast/AdminNoticesPage'), 'AdminNoticesPage'),
  '/admin/suggestions': lazyPart(() => import('./suggestions/AdminSuggestionsPage'), 'AdminSuggestionsPage'),
  '/admin/video-samples': lazyPart(() => import('./samples/AdminVideoSamplesPage'), 'AdminVideoSamplesPage'),
  '/admin/feedback': lazyPart(() => import('./feedback/AdminFeedbackPage'), 'AdminFeedbackPage'),
  '/admin/roleplay': lazyPart(() => import('./roleplay/AdminRoleplayPage'), 'AdminRoleplayPage'),
  '/admin/anomalies': lazyPart(() => import('./anomalies/AdminAnomaliesPage'), 'AdminAnomaliesPage'),
  '/admin/audit': lazyPart(() => import('./audit/AdminAuditPage'), 'AdminAuditPage'),
  '/admin/account-erasure': lazyPart(
    () => import('./erasure/AdminAccountErasurePage'),
    'AdminAccountErasurePage',
  ),
} as const satisfies Partial<Record<RoutePath, PartSource<object>>>
