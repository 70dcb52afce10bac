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
    const store = opened.get(databaseName) ?? lastingStore(databaseName, storeName)
    opened.set(databaseName, store)
    return store
  }
}

/** iPhones close the databases of a page that sleeps, and may say so only after it has asked for something. */
function lastingStore(databaseName: string, storeName: string): UseStore {
  let store = createStore(databaseName, storeName)
  return (mode, use) =>
    store(mode, use).catch(error => {
      if (!(error instanceof DOMException) || error.name !== 'InvalidStateError') throw error
      store = createStore(databaseName, storeName)
      return store(mode, use)
    })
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
