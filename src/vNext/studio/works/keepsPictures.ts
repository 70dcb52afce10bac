import { createStore, del, set } from 'idb-keyval'

let trial: Promise<boolean> | null = null

/**
 * Whether this device stores pictures at all: private windows of WebKit refuse them. A database that had to refuse one
 * answers nothing more there, so that the library is spared the attempt.
 */
export function keepsPictures(): Promise<boolean> {
  trial ??= storeTrial().then(isStored => {
    if (isStored) trial = null
    return isStored
  })
  return trial
}

async function storeTrial(): Promise<boolean> {
  try {
    const store = createStore('qc.picture-trial', 'trial')
    await set('trial', new Blob(['x']), store)
    await del('trial', store)
    return true
  } catch (error) {
    // A full device may have room again later.
    return error instanceof DOMException && error.name === 'QuotaExceededError'
  }
}
