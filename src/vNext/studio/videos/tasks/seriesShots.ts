import type { VideoSeries, VideoTask } from '../../../core/api/types'

// A series is shot as one task for each place; a failed or unloved shot is taken again for the same place.

export interface Placed {
  readonly shotIndex: number
}

/** A place in a series, where a new take belongs. */
export interface SeriesSlot extends Placed {
  readonly seriesId: string
}

export type ShotTask = VideoTask & Placed

/** It was to be filmed, but never became a task: refused, or the run stopped before it. */
export interface MissingShot extends Placed {
  readonly status: 'missing'
}

/** The take that counts for each place, in order: the last that succeeded, else the last. */
export function latestShotTasks(seriesTasks: readonly VideoTask[]): ShotTask[] {
  const latest = new Map<number, ShotTask>()
  // Old tasks carry no place: among themselves they stand in the order in which they were sent.
  let unplaced = 0
  for (const task of [...seriesTasks].sort(byCreation)) {
    const shotIndex = task.shotIndex ?? unplaced++
    const hasSucceeded = latest.get(shotIndex)?.status === 'succeeded'
    if (!hasSucceeded || task.status === 'succeeded') latest.set(shotIndex, { ...task, shotIndex })
  }
  return [...latest.values()].sort(byPlace)
}

/** The shots of a series and, at their places, those that are missing. */
export function withMissingShots(
  shots: readonly ShotTask[],
  planned: readonly number[],
): (ShotTask | MissingShot)[] {
  const missing = planned.filter(place => !shots.some(({ shotIndex }) => shotIndex === place))
  return [...shots, ...missing.map(shotIndex => ({ shotIndex, status: 'missing' as const }))].sort(byPlace)
}

/**
 * Whether a list that begins with the newest tasks reaches behind the first shot of a series. No shot is older than
 * its series; where one seems to be, a clock was wrong, and only the end of the list tells.
 */
export function hasAllShots({ id, createdAt }: VideoSeries, tasks: readonly VideoTask[]): boolean {
  const older = tasks.filter(task => Date.parse(task.createdAt) < Date.parse(createdAt))
  return older.length > 0 && older.every(({ seriesId }) => seriesId !== id)
}

/** Where another take of this task belongs; null for a task of its own. */
export function seriesSlotOfTask(task: VideoTask, knownTasks: readonly VideoTask[]): SeriesSlot | null {
  const { seriesId, shotIndex } = task
  if (!seriesId) return null
  if (hasPlace(shotIndex)) return { seriesId, shotIndex }
  const place = knownTasks
    .filter(known => known.seriesId === seriesId && !hasPlace(known.shotIndex))
    .sort(byCreation)
    .findIndex(known => known.id === task.id)
  return place < 0 ? null : { seriesId, shotIndex: place }
}

const hasPlace = (shotIndex: number | null): shotIndex is number => typeof shotIndex === 'number'

const byPlace = (a: Placed, b: Placed): number => a.shotIndex - b.shotIndex

const byCreation = (a: VideoTask, b: VideoTask): number =>
  compareTexts(a.createdAt, b.createdAt) || compareTexts(a.id, b.id)

const compareTexts = (a: string, b: string): number => Number(a > b) - Number(a < b)
