import { useEffect } from 'react'
import type { VideoSeries } from '../../../core/api/types'
import { useSession } from '../../../core/contexts'
import { readPlannedShots } from './plannedShots'
import { hasAllShots, latestShotTasks, type ShotTask } from './seriesShots'
import type { VideoTasks } from './useVideoTasks'

export interface FilmedSeries {
  readonly series: VideoSeries
  /** The take that counts for each shot, in order. */
  readonly shots: readonly ShotTask[]
  /** The places that it was to have, as far as this device knows. */
  readonly planned: readonly number[]
  /** The rest of its shots may stand on pages that are not loaded yet. */
  readonly isPartial: boolean
}

/**
 * The series of which shots are listed. Where one is listed in part, the list is loaded on until it is whole, but only
 * while somebody looks: an old series of which one shot was taken again lies many pages back.
 */
export function useFilmedSeries(
  { list, series }: Pick<VideoTasks, 'list' | 'series'>,
  isShown: boolean,
): FilmedSeries[] {
  const { items, foot, loadMore } = list
  const userId = useSession().user?.id ?? ''
  const filmed = series.flatMap(series => {
    const shots = latestShotTasks(items.filter(({ seriesId }) => seriesId === series.id))
    const isPartial = foot.phase !== 'end' && !hasAllShots(series, items)
    return shots.length > 0
      ? [{ series, shots, planned: readPlannedShots(userId, series.id), isPartial }]
      : []
  })
  const isWanted = isShown && foot.phase === 'more' && filmed.some(({ isPartial }) => isPartial)
  // biome-ignore lint/correctness/useExhaustiveDependencies: once for each page
  useEffect(() => {
    if (isWanted) loadMore()
  }, [isWanted, items, loadMore])
  return filmed
}
