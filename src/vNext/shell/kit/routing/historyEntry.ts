import { randomUuid } from '../../../core/idempotency'

/** A step of the browser's history. It keeps its id and its number through "back", "forward" and reloads. */
export interface HistoryEntry {
  readonly id: string
  /** The difference of two is the way from one to the other. */
  readonly step: number
  readonly hash: string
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
  const isSameVisit = latest.hash === hash || (isReplacing && pathOf(latest.hash) === pathOf(hash))
  if (isSameVisit) return { id, step }
  if (isReplacing) return { id: randomUuid(), step }
  return { id: randomUuid(), step: hasEntriesAhead() ? step - 1 : step + 1 }
}

/** A new entry has none ahead: one without a mark that has some is from before the application ran. */
function hasEntriesAhead(): boolean {
  // Some browsers cannot tell.
  const navigation: Navigation | undefined = window.navigation
  return navigation?.canGoForward ?? false
}

const pathOf = (hash: string) => hash.split('?')[0]

function markEntry({ id, step, hash }: HistoryEntry): void {
  history.replaceState({ qcEntry: { id, step } }, '', hash || '#')
}

function readMark(state: unknown): Mark | null {
  const { id, step } = (state as { qcEntry?: Partial<Mark> } | null)?.qcEntry ?? {}
  return typeof id === 'string' && typeof step === 'number' ? { id, step } : null
}
