import type { VideoItem } from '../../../core/api/types'
import type { DemoContext } from '../../engine/context'
import { HOUR_MS } from '../../engine/days'
import { randomUuid } from '../../engine/ids'
import { DEMO_CLIP } from '../../media/clip'
import { DEMO_IMAGE_STAGING_HOURS } from '../../shared/constants'

/** Puts a new video among the works. */
export function addVideo(
  { state, clock, nowText }: DemoContext,
  made: Pick<VideoItem, 'prompt' | 'modelId' | 'costMicrounits'> & { ratio: string | null },
): VideoItem {
  const { ratio, ...video } = made
  const item: VideoItem = {
    id: randomUuid(),
    url: DEMO_CLIP,
    kind: 'video',
    ...video,
    size: ratio ?? '1280x720',
    createdAt: nowText(),
    syncedAt: null,
    expiresAt: new Date(clock.now() + DEMO_IMAGE_STAGING_HOURS * HOUR_MS).toISOString(),
  }
  state.videos = [item, ...state.videos]
  return item
}
