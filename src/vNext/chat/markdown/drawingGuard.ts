import { deviceStorage } from '../../core/storage/safe'

/** Since when a page is at a drawing. Stored for the device: whoever closes a page that stands still opens a new one. */
const SINCE_PREFIX = 'qc.vnext.chat.drawing.'
/** A page that lives is done long before. */
const DEADLY_MS = 5000
/** Then a drawing is tried anew: a device that ran empty, or a killed browser, says nothing of what it was at. */
const REMEMBERED_MS = 24 * 60 * 60 * 1000

/** What this page is at. It may only be waiting for the network. */
const held = new Set<string>()

// Whoever leaves a page that lives is in a hurry, and no drawing is to blame. A phone ends it later, without a word.
for (const leaving of ['pagehide', 'visibilitychange']) {
  globalThis.addEventListener?.(leaving, () => {
    for (const key of held) deviceStorage.remove(key)
  })
}

/** Whether a page has died of this drawing, or stands still at it. It would do so at every start. */
export function isDeadly(source: string): boolean {
  const key = keyOf(source)
  const since = noted(key)
  return since !== null && !held.has(key) && Date.now() - since > DEADLY_MS
}

function noted(key: string): number | null {
  const since = Number(deviceStorage.get(key))
  const age = Date.now() - since
  // A time yet to come is from before the clock was set back.
  return age >= 0 && age < REMEMBERED_MS ? since : null
}

/** Notes that the page is at this drawing. The answer takes that back, unless it took too long. */
function hold(source: string): (tookLong?: boolean) => void {
  const key = keyOf(source)
  held.add(key)
  // Where the last page has left its time, a start in between must not make that younger. A phone ends a page that is
  // out of sight without a word, whatever it is at.
  if (noted(key) === null && !document.hidden) deviceStorage.set(key, String(Date.now()))
  return (tookLong = false) => {
    if (held.delete(key) && !tookLong) deviceStorage.remove(key)
  }
}

/** What the renderer was given. It takes one after the other, so that only the first is to blame. */
const given: string[] = []
let releaseFirst: (() => void) | undefined
let lastDrawnAt = 0

/** Drawing holds the page, and nothing can interrupt it. */
export async function drawGuarded<T>(source: string, draw: () => Promise<T>): Promise<T> {
  if (isDeadly(source)) throw new Error('The page did not survive this drawing')
  given.push(source)
  releaseFirst ??= hold(source)
  try {
    return await draw()
  } finally {
    lastDrawnAt = Date.now()
    const place = given.indexOf(source)
    given.splice(place, 1)
    if (place === 0) {
      releaseFirst?.()
      releaseFirst = given[0] === undefined ? undefined : hold(given[0])
    }
  }
}

/** A picture within an address is decoded before it is painted. */
const DECODED_MS = 500
const FRAMES = 3

/** Painting holds the page, too, or each of its frames. For the layout effect of what shows a drawing. */
export function paintGuarded(source: string): (() => void) | undefined {
  // Out of sight nothing is painted.
  if (document.hidden || isDeadly(source)) return
  const release = hold(source)
  const awaitFrames = (count: number, since: number) => {
    if (count > 0) return void requestAnimationFrame(() => awaitFrames(count - 1, since))
    const tookLong = Date.now() - since > DEADLY_MS
    // Frames that the renderer held up with other drawings say nothing of this one.
    if (tookLong && (given.length > 0 || lastDrawnAt > since)) awaitFrames(FRAMES, Date.now())
    else release(tookLong)
  }
  const timer = setTimeout(() => awaitFrames(FRAMES, Date.now()), DECODED_MS)
  return () => {
    clearTimeout(timer)
    release()
  }
}

/** Tells sources apart without keeping their words. */
function keyOf(source: string): string {
  let hash = 0
  for (let index = 0; index < source.length; index++)
    hash = (Math.imul(hash, 31) + source.charCodeAt(index)) | 0
  return `${SINCE_PREFIX}${source.length}.${hash}`
}
