import type { ApiKey } from '../../../core/api/types'

export interface ShownKeys {
  /** Null until a list has come. */
  readonly read: () => readonly ApiKey[] | null
  readonly subscribe: (listener: () => void) => () => void
  /** Loads through this, so that it knows which lists are older than which changes. */
  readonly load: (fetch: () => Promise<ApiKey[]>) => Promise<ApiKey[]>
  /** A loaded or cached list has arrived. */
  readonly deliver: (keys: readonly ApiKey[]) => void
  /** A key was changed here. */
  readonly put: (key: ApiKey) => void
  /** Keys were made here; they go on top. */
  readonly add: (keys: readonly ApiKey[]) => void
  readonly remove: (keyId: string) => void
  /** Whether it was removed here, however long ago. */
  readonly wasRemoved: (keyId: string) => boolean
  /** Rises with each list that arrives and each change made here. */
  readonly revision: () => number
  /** Something was changed here that no loaded list knows of. */
  readonly isAhead: () => boolean
}

/**
 * The keys on screen: the list that was loaded last, and over it what was changed here since. A list that was
 * asked for before a change would undo it (a key stopped in a hurry would seem to run again), so changes stay
 * on top until a list that was asked for after them has come.
 */
export function createShownKeys(): ShownKeys {
  const listeners = new Set<() => void>()
  let shown: readonly ApiKey[] | null = null
  let revision = 0
  let loadsStarted = 0
  let newestFinished = 0
  /** How many loads had started at the latest change. */
  let changedAt = 0
  const changed = new Map<string, ApiKey>()
  const removed = new Set<string>()
  const everRemoved = new Set<string>()

  function show(keys: readonly ApiKey[]): void {
    revision += 1
    shown = keys
    for (const listener of [...listeners]) listener()
  }
  function record(key: ApiKey): void {
    changedAt = loadsStarted
    removed.delete(key.id)
    changed.set(key.id, key)
  }
  const isAhead = () => changed.size > 0 || removed.size > 0

  return {
    isAhead,
    read: () => shown,
    wasRemoved: keyId => everRemoved.has(keyId),
    revision: () => revision,
    subscribe: listener => {
      listeners.add(listener)
      return () => listeners.delete(listener)
    },

    load: async fetch => {
      loadsStarted += 1
      const number = loadsStarted
      const keys = await fetch()
      newestFinished = Math.max(newestFinished, number)
      return keys
    },

    deliver: keys => {
      if (newestFinished > changedAt || !isAhead()) {
        changed.clear()
        removed.clear()
        return show(keys)
      }
      const known = new Set(keys.map(({ id }) => id))
      show([
        ...[...changed.values()].filter(({ id }) => !known.has(id)),
        ...keys.filter(({ id }) => !removed.has(id)).map(key => changed.get(key.id) ?? key),
      ])
    },

    put: key => {
      record(key)
      show((shown ?? []).map(other => (other.id === key.id ? key : other)))
    },
    add: keys => {
      keys.forEach(record)
      const made = new Set(keys.map(({ id }) => id))
      // After a lost answer the list may have come first.
      show([...keys, ...(shown ?? []).filter(({ id }) => !made.has(id))])
    },
    remove: keyId => {
      changedAt = loadsStarted
      changed.delete(keyId)
      removed.add(keyId)
      everRemoved.add(keyId)
      show((shown ?? []).filter(({ id }) => id !== keyId))
    },
  }
}
