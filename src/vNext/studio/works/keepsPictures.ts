import { del, set } from 'idb-keyval'
import { storeOpener } from '../../core/storage/objectDatabase'

const openStore = storeOpener('trial')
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
    const store = openStore('qc.picture-trial')
    await set('trial', new Blob(['x']), store)
    await del('trial', store)
    return true
  } catch (error) {
    // A full device may have room again later.
    return error instanceof DOMException && error.name === 'QuotaExceededError'
  }
}
