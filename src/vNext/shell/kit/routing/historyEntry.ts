import { randomUuid } from '../../../core/idempotency'

/** A step of the browser's history. It keeps its id and its number through "back", "forward" and reloads. */
export interface HistoryEntry {
  readonly id: string
  /** The difference of two is the way from one to the other. */
  readonly step: number
  readonly hash: string
  /** On a sign-in form: the address of the page whose place it has taken. */
  readonly behind?: string | undefined
}

/** The entry that was seen last: a new one is numbered after it. */
let latest: HistoryEntry | null = null
let isReplacing = false

/** The entry that the browser stands on. */
export function presentEntry(): HistoryEntry {
  const { hash } = location
  const mark = readMark(history.state)
  if (latest && mark?.id === latest.id && hash === latest.hash) return latest
  latest = { ...(mark ?? nextMark(hash)), hash }
  if (!mark) markEntry(latest)
  return latest
}

/** Runs a move that puts another address into the present entry. */
export function replaceAddress(move: () => void): void {
  presentEntry()
  isReplacing = true
  try {
    move()
    presentEntry()
  } finally {
    isReplacing = false
  }
}

/** Makes the entry that the browser stands on another one, without telling anybody. */
export function restoreEntry(entry: HistoryEntry): void {
  latest = entry
  markEntry(entry)
}

type Mark = Omit<HistoryEntry, 'hash'>

function nextMark(hash: string): Mark {
  if (!latest) return { id: randomUuid(), step: 0 }
  const { id, step } = latest
  // A link to the address that one is at takes the mark away, and so do moves within a page that leave no step.
  if (latest.hash === hash) return { id, step, behind: latest.behind }
  if (isReplacing && visitOf(latest.hash) === visitOf(hash)) {
    return { id, step, behind: isOnTheWay(hash) ? (latest.behind ?? latest.hash) : undefined }
  }
  if (isReplacing) return { id: randomUuid(), step }
  return { id: randomUuid(), step: hasEntriesAhead() ? step - 1 : step + 1 }
}

/** A new entry has none ahead: one without a mark that has some is from before the application ran. */
function hasEntriesAhead(): boolean {
  // Some browsers cannot tell.
  const navigation: Navigation | undefined = window.navigation
  return navigation?.canGoForward ?? false
}

const wantedPath = (hash: string) => new URLSearchParams(hash.split('?')[1]).get('next')
const isOnTheWay = (hash: string) => wantedPath(hash) !== null

/** A sign-in form belongs to the visit of the page that it leads to. */
const visitOf = (hash: string) => wantedPath(hash) ?? hash.split('?')[0]?.slice(1)

function markEntry({ id, step, hash, behind }: HistoryEntry): void {
  history.replaceState({ qcEntry: { id, step, behind } }, '', hash || '#')
}

function readMark(state: unknown): Mark | null {
  const { id, step, behind } = (state as { qcEntry?: Partial<Mark> } | null)?.qcEntry ?? {}
  if (typeof id !== 'string' || typeof step !== 'number') return null
  return { id, step, behind: typeof behind === 'string' ? behind : undefined }
}
