import type { QichuanApi } from '../../core/api/QichuanApi'
import type { ModelList, VideoSample, VideoTask } from '../../core/api/types'

/** What one user saw last in the studios: who comes back sees what is running before anything is loaded. */
export interface LastVisit {
  models?: ModelList
  samples?: readonly VideoSample[]
  running: readonly VideoTask[]
  /** What may be said over each shot, by the id of its task. Filming takes minutes, and nobody waits on the page. */
  lines: Readonly<Record<string, string>>
}

const visits = new WeakMap<QichuanApi, Map<string, LastVisit>>()

export function lastVisitOf(api: QichuanApi, userId: string): LastVisit {
  const ofApi = visits.get(api) ?? new Map<string, LastVisit>()
  visits.set(api, ofApi)
  const visit = ofApi.get(userId) ?? { running: [], lines: {} }
  ofApi.set(userId, visit)
  return visit
}
