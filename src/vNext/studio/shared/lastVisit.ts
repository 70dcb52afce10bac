import type { QichuanApi } from '../../core/api/QichuanApi'
import type { ModelList, VideoTask } from '../../core/api/types'

/** What one user saw last in the studios: who comes back sees what is running before anything is loaded. */
export interface LastVisit {
  models?: ModelList
  running: readonly VideoTask[]
}

const visits = new WeakMap<QichuanApi, Map<string, LastVisit>>()

export function lastVisitOf(api: QichuanApi, userId: string): LastVisit {
  const ofApi = visits.get(api) ?? new Map<string, LastVisit>()
  visits.set(api, ofApi)
  const visit = ofApi.get(userId) ?? { running: [] }
  ofApi.set(userId, visit)
  return visit
}
