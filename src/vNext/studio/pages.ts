import type { RoutePath } from '../shell/kit/routing/routeInfo'
import { lazyPart, type PartSource } from '../shell/kit/ui/LazyPart'

/** The pages of this wing, each a chunk of its own. */
export const STUDIO_PAGES = {
  '/images': lazyPart(() => import('./images/ImageStudioPage'), 'ImageStudioPage'),
  '/videos': lazyPart(() => import('./videos/VideoStudioPage'), 'VideoStudioPage'),
} as const satisfies Partial<Record<RoutePath, PartSource<object>>>
