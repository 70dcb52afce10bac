import type { QichuanApi } from '../../core/api/QichuanApi'

/** What each user of a backend has once, for as long as the application is open; made when it is first asked for. */
export function onePerUser<T>(make: (api: QichuanApi, userId: string) => T) {
  const made = new WeakMap<QichuanApi, Map<string, T>>()
  return (api: QichuanApi, userId: string): T => {
    const ofApi = made.get(api) ?? new Map<string, T>()
    made.set(api, ofApi)
    const own = ofApi.get(userId) ?? make(api, userId)
    ofApi.set(userId, own)
    return own
  }
}
