import { createStore, promisifyRequest, type UseStore } from 'idb-keyval'

/** Some private modes have no object database, or refuse to name it. */
export function hasObjectDatabase(): boolean {
  try {
    return Boolean(globalThis.indexedDB)
  } catch {
    return false
  }
}

/** Opens each store once for the life of the page. */
export function storeOpener(storeName: string): (databaseName: string) => UseStore {
  const opened = new Map<string, UseStore>()
  return databaseName => {
    const store = opened.get(databaseName) ?? createStore(databaseName, storeName)
    opened.set(databaseName, store)
    return store
  }
}

/** Writes all or none. */
export function putAll(store: UseStore, entries: readonly (readonly [string, unknown])[]): Promise<void> {
  return store('readwrite', objects => {
    try {
      for (const [key, value] of entries) objects.put(value, key)
    } catch (error) {
      // A value that cannot be stored is refused at once, and the values before it would stay.
      objects.transaction.abort()
      throw error
    }
    return promisifyRequest(objects.transaction)
  })
}
