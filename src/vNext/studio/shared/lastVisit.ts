import type { ModelList, VideoSample, VideoTask } from '../../core/api/types'
import { onePerUser } from './onePerUser'

/** What one user saw last in the studios: who comes back sees what is running before anything is loaded. */
export interface LastVisit {
  models?: ModelList
  samples?: readonly VideoSample[]
  running: readonly VideoTask[]
  /** What may be said over each shot, by the id of its task. Filming takes minutes, and nobody waits on the page. */
  lines: Readonly<Record<string, string>>
}

export const lastVisitOf = onePerUser((): LastVisit => ({ running: [], lines: {} }))
