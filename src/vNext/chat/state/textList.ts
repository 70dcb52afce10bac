import { deviceStorage } from '../../core/storage/safe'

/** A stored list of texts; what is stored wrong is left out. */
export function readTextList(key: string): string[] {
  const stored = deviceStorage.getJson(key)
  return Array.isArray(stored) ? stored.filter(entry => typeof entry === 'string') : []
}
