import { lazyPart, type PartSource } from '../../shell/kit/ui/LazyPart'
import type { SeriesComposeDialogProps, VideoFactoryProps } from '../factory/factoryProps'

// The factory is fetched when somebody turns to it.

export const VIDEO_FACTORY: PartSource<VideoFactoryProps> = lazyPart(
  () => import('../factory/VideoFactory'),
  'VideoFactory',
)
export const SERIES_COMPOSE_DIALOG: PartSource<SeriesComposeDialogProps> = lazyPart(
  () => import('../factory/SeriesComposeDialog'),
  'SeriesComposeDialog',
)
