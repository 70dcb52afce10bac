import { isNativeRuntime } from '../device/platform'
import { BOOT_CACHE_PREFIX, CONVERSATION_CACHE_PREFIX, PAGE_CACHE_PREFIX, UNFINISHED_PREFIX } from './keys'

/** Storage that never throws: a refused read is "nothing stored", a refused write answers false. */
export interface SafeStorage {
  get(key: string): string | null
  set(key: string, value: string): boolean
  remove(key: string): boolean
  keys(): string[]
  /** The parsed value, or undefined when nothing readable is stored; a stored null reads as null. */
  getJson(key: string): unknown
  setJson(key: string, value: unknown): boolean
  removeByPrefix(prefix: string): void
  /** The browser's own storage, for the few callers that must see it fail. */
  storageOrNull(): Storage | null
}

/**
 * With a `family` it knows only the keys that begin so, and by the rest of their names. `makeRoom` is called when a
 * write was refused; where it answers true, it is tried once more.
 */
export function safeStorage(
  open: () => Storage | undefined,
  family = '',
  makeRoom: () => boolean = () => false,
): SafeStorage {
  const attempt = <T>(use: (storage: Storage) => T, fallback: T): T => {
    try {
      const storage = open()
      return storage ? use(storage) : fallback
    } catch {
      // Private modes, full or disabled storage: callers go on as if nothing were stored.
      return fallback
    }
  }
  const allKeys = (storage: Storage) =>
    Array.from({ length: storage.length }, (_, index) => storage.key(index) ?? '')
      .filter(name => name.startsWith(family))
      .map(name => name.slice(family.length))

  const write = (key: string, value: string) =>
    attempt(storage => {
      storage.setItem(family + key, value)
      return true
    }, false)

  const safe: SafeStorage = {
    get: key => attempt(storage => storage.getItem(family + key), null),
    set: (key, value) => write(key, value) || (makeRoom() && write(key, value)),
    remove: key =>
      attempt(storage => {
        storage.removeItem(family + key)
        return true
      }, false),
    keys: () => attempt(allKeys, []),
    getJson: key =>
      attempt<unknown>(storage => {
        const text = storage.getItem(family + key)
        return text === null ? undefined : JSON.parse(text)
      }, undefined),
    setJson: (key, value) => attempt(() => safe.set(key, JSON.stringify(value)), false),
    removeByPrefix: prefix => {
      attempt(storage => {
        // Collected first: removing while walking the key list would skip every second key.
        for (const key of allKeys(storage)) if (key.startsWith(prefix)) storage.removeItem(family + key)
        return true
      }, false)
    },
    storageOrNull: () => attempt<Storage | null>(storage => storage, null),
  }
  return safe
}

const openDevice = () => globalThis.localStorage

/** For copies of what the backend has: nothing else gives way to them. */
export const copyStorage = safeStorage(openDevice)
/** A device that is full of copies must still be able to note a sign-in. */
export const deviceStorage = safeStorage(openDevice, '', dropCopies)
/** For what may go with the tab: on a phone that is soon. The rest belongs into `unfinishedStorage`. */
export const tabStorage = safeStorage(() => globalThis.sessionStorage)

/** What the backend has as well gives way to what only this device has. */
function dropCopies(): boolean {
  for (const prefix of [CONVERSATION_CACHE_PREFIX, PAGE_CACHE_PREFIX, BOOT_CACHE_PREFIX]) {
    copyStorage.removeByPrefix(prefix)
  }
  return true
}

/**
 * What is being written, and what was sent without an end in sight. In a browser it belongs to the tab. A phone ends
 * the app whenever it needs the room, and the one tab with it: there it stays on the device.
 */
export const unfinishedStorage = isNativeRuntime()
  ? safeStorage(openDevice, UNFINISHED_PREFIX, dropCopies)
  : tabStorage
