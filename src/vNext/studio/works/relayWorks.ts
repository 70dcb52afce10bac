import type { GalleryImage } from '../../core/api/types'
import { relayTtlState } from './retention'

interface RelayBox {
  /** The results that stand above the list. */
  readonly current: readonly GalleryImage[]
  /** Results of earlier generations of this visit, the newest first. */
  readonly earlier: readonly GalleryImage[]
  /** What the backend listed. */
  readonly listed: readonly GalleryImage[]
  readonly removedIds: ReadonlySet<string>
  /** What became of pictures by syncing them, by their old and new ids. */
  readonly synced: ReadonlyMap<string, GalleryImage>
  readonly now: number
}

/** What the list of the relay box shows: each picture once, in its newest form, as long as it is kept. */
export function relayWorks({
  current,
  earlier,
  listed,
  removedIds,
  synced,
  now,
}: RelayBox): readonly GalleryImage[] {
  const currentIds = new Set(current.map(({ id }) => id))
  const candidates = [...earlier, ...listed].filter(({ id }) => !currentIds.has(id))
  // A synced copy takes the place of the picture that it was made from.
  const replacedIds = new Set(
    [...current, ...candidates, ...synced.values()].map(({ sourceImageId }) => sourceImageId),
  )
  const shown = new Map<string, GalleryImage>()
  for (const candidate of candidates) {
    const image = synced.get(candidate.id) ?? candidate
    const isGone =
      removedIds.has(candidate.id) ||
      removedIds.has(image.id) ||
      replacedIds.has(image.id) ||
      currentIds.has(image.id) ||
      relayTtlState(image, now).kind === 'expired'
    if (!isGone && !shown.has(image.id)) shown.set(image.id, image)
  }
  return [...shown.values()]
}
