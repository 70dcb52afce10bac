import { createMediaUrl, releaseMediaUrl } from '../../shell/kit/device/mediaUrl'

const OBJECT_URL_CACHE_MAX = 48
const OBJECT_URL_REVOKE_DELAY_MS = 30_000

export interface MediaSource {
  /** What to show, or null. */
  readonly src: string | null
  readonly failed: boolean
}

interface Entry {
  url: string | null
  /** How many views show it. */
  refs: number
  load: Promise<void> | null
  revocation?: ReturnType<typeof setTimeout>
}

/** The least recently shown entry comes first. */
const entries = new Map<string, Entry>()

/**
 * Reports the object URL of a file that all views of the page share, loading it when no view has yet.
 * The answer lets go of it; the URL lives for another half minute, should a view come back.
 */
export function attachCachedObjectUrl(
  key: string,
  loadBlob: () => Promise<Blob>,
  report: (source: MediaSource) => void,
): () => void {
  let isReleased = false
  let holdsUrl = false
  const take = (): boolean => {
    const src = acquireObjectUrl(key)
    holdsUrl = src !== null
    if (src) report({ src, failed: false })
    return holdsUrl
  }

  if (!take()) {
    report({ src: null, failed: false })
    void loadObjectUrl(key, loadBlob).then(() => {
      if (!isReleased && !take()) report({ src: null, failed: true })
    })
  }
  return () => {
    if (!isReleased && holdsUrl) releaseObjectUrl(key)
    isReleased = true
  }
}

function acquireObjectUrl(key: string): string | null {
  const entry = entries.get(key)
  if (!entry?.url) return null
  entry.refs++
  entries.delete(key)
  entries.set(key, entry)
  return entry.url
}

function releaseObjectUrl(key: string): void {
  const entry = entries.get(key)
  if (!entry) return
  entry.refs = Math.max(0, entry.refs - 1)
  if (entry.refs > 0) return
  scheduleRevocation(key, entry)
  for (const [idleKey, idle] of entries) {
    if (entries.size <= OBJECT_URL_CACHE_MAX) break
    if (isIdle(idle)) drop(idleKey, idle)
  }
}

function loadObjectUrl(key: string, loadBlob: () => Promise<Blob>): Promise<void> {
  const running = entries.get(key)?.load
  if (running) return running
  const entry: Entry = { url: null, refs: 0, load: null }
  entries.set(key, entry)
  entry.load = loadBlob()
    .then(createMediaUrl)
    .then(
      url => {
        entry.load = null
        entry.url = url
        // A view that left meanwhile never claims it.
        scheduleRevocation(key, entry)
      },
      () => {
        entries.delete(key)
      },
    )
  return entry.load
}

function scheduleRevocation(key: string, entry: Entry): void {
  clearTimeout(entry.revocation)
  entry.revocation = setTimeout(() => {
    if (isIdle(entry)) drop(key, entry)
  }, OBJECT_URL_REVOKE_DELAY_MS)
}

const isIdle = (entry: Entry) => entry.refs === 0 && entry.url !== null

function drop(key: string, entry: Entry): void {
  clearTimeout(entry.revocation)
  if (entry.url) releaseMediaUrl(entry.url)
  entries.delete(key)
}
