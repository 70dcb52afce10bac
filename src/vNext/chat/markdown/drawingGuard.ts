import { unfinishedStorage } from '../../core/storage/safe'

/** The drawings that the page has begun or will begin, in turn. Found at a start, the last page died of the first. */
const UNDERWAY_KEY = 'qc.vnext.chat.drawings'
const DEADLY_KEY = 'qc.vnext.chat.deadlyDrawings'

const deadly = new Set([...readMarks(DEADLY_KEY), ...readMarks(UNDERWAY_KEY).slice(0, 1)])
if (deadly.size > 0) unfinishedStorage.setJson(DEADLY_KEY, [...deadly])
const underway = new Set<string>()

// Whoever leaves a page that lives is in a hurry, and no drawing is to blame. A phone ends it later, without a word.
for (const leaving of ['pagehide', 'visibilitychange']) {
  globalThis.addEventListener?.(leaving, () => void unfinishedStorage.remove(UNDERWAY_KEY))
}

/** Drawing holds the page, and nothing can interrupt it. What it died of once would kill it at every start. */
export async function drawGuarded<T>(source: string, draw: () => Promise<T>): Promise<T> {
  const mark = markOf(source)
  if (deadly.has(mark)) throw new Error('The page did not survive this drawing')
  noteUnderway(underway.add(mark))
  try {
    return await draw()
  } finally {
    underway.delete(mark)
    noteUnderway(underway)
  }
}

const noteUnderway = (marks: ReadonlySet<string>) => void unfinishedStorage.setJson(UNDERWAY_KEY, [...marks])

function readMarks(key: string): readonly string[] {
  const stored = unfinishedStorage.getJson(key)
  return Array.isArray(stored) ? stored.filter(mark => typeof mark === 'string') : []
}

/** Tells sources apart without keeping their words. */
function markOf(source: string): string {
  let hash = 0
  for (let index = 0; index < source.length; index++)
    hash = (Math.imul(hash, 31) + source.charCodeAt(index)) | 0
  return `${source.length}.${hash}`
}
