import { deviceStorage } from '../storage/safe'

export const TEEN_MODE_CHANGE_EVENT = 'qc:teen-mode-change'
const TEEN_MODE_KEY_PREFIX = 'qc.teenMode.'

export function isTeenMode(userId: string | null | undefined): boolean {
  return Boolean(userId) && deviceStorage.get(TEEN_MODE_KEY_PREFIX + userId) === '1'
}

/** A refused write changes nothing and is not reported: callers read the flag back. */
export function setTeenMode(userId: string, on: boolean): void {
  const key = TEEN_MODE_KEY_PREFIX + userId
  const stored = on ? deviceStorage.set(key, '1') : deviceStorage.remove(key)
  if (stored) window.dispatchEvent(new Event(TEEN_MODE_CHANGE_EVENT))
}

/** Tells of changes in this tab and in others. */
export function subscribeTeenMode(listener: () => void): () => void {
  window.addEventListener(TEEN_MODE_CHANGE_EVENT, listener)
  window.addEventListener('storage', listener)
  return () => {
    window.removeEventListener(TEEN_MODE_CHANGE_EVENT, listener)
    window.removeEventListener('storage', listener)
  }
}
