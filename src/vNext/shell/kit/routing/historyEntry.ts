import { randomUuid } from '../../../core/idempotency'
import { recordOf } from '../../../core/isRecord'

/** A step of the browser's history. It keeps its id and its number through "back", "forward" and reloads. */
export interface HistoryEntry {
  readonly id: string
  /** The difference of two is the way from one to the other. */
  readonly step: number
  readonly hash: string
  /** The address that the user came from by a step of the history. */
  readonly before?: string | undefined
  /** On a sign-in form: the address of the page whose place it has taken. */
  readonly behind?: string | undefined
  /** "Back" leads out of the application, by way of an entry that only tells of it. */
  readonly leadsOut?: boolean | undefined
}

/** The entry that was seen last: a new one is numbered after it. */
let latest: HistoryEntry | null = null
let isReplacing = false

/** The entry that the browser stands on. */
export function presentEntry(): HistoryEntry {
  const { hash } = location
  const mark = readMark(history.state)
  if (latest && mark?.id === latest.id && mark.step === latest.step && hash === latest.hash) return latest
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

/**
 * For whatever opens over the page and closes on "back". Browsers tell of that only on the way to another entry of
 * the same visit: the first page of one gets an entry before its own.
 */
export function makeWayBack(): void {
  const entry = presentEntry()
  // Browsers skip what a page has added before anybody touched it.
  if (entry.step > 0 || entry.leadsOut || navigator.userActivation?.hasBeenActive === false) return
  markEntry({ ...entry, step: entry.step - 1 })
  latest = { ...entry, leadsOut: true }
  history.pushState(stateOf(latest), '')
  // Nobody hears of a new entry by itself.
  dispatchEvent(new PopStateEvent('popstate'))
}

/** Whether the user came from that page: "back" finds it as it was left. */
export function isBefore(hash: string): boolean {
  const { before } = presentEntry()
  return before !== undefined && isSamePage(before, hash)
}

/** `from` only says where the page's own way back leads. */
export const isSamePage = (hash: string, other: string): boolean => withoutFrom(hash) === withoutFrom(other)

function withoutFrom(hash: string): string {
  const query = new URLSearchParams(hash.split('?')[1])
  query.delete('from')
  return `${pathOf(hash)}?${query}`
}

/** The user has left for good: whoever signs in next finds the page, but not what the address said besides. */
export function forgetPageBehind(): void {
  const entry = presentEntry()
  if (entry.behind !== undefined) restoreEntry({ ...entry, behind: undefined })
}

/** Makes the entry that the browser stands on another one, without telling anybody. */
export function restoreEntry(entry: HistoryEntry): void {
  latest = entry
  markEntry(entry)
}

type Mark = Omit<HistoryEntry, 'hash'>

function nextMark(hash: string): Mark {
  if (!latest) return { id: randomUuid(), step: 0 }
  const { hash: _, behind, ...mark } = latest
  // A link to the address that one is at takes the mark away, and so do moves within a page that leave no step.
  if (latest.hash === hash) return { ...mark, behind }
  if (isReplacing && visitOf(latest.hash) === visitOf(hash)) {
    return { ...mark, behind: isOnTheWay(hash) ? (behind ?? latest.hash) : undefined }
  }
  const id = randomUuid()
  if (isReplacing) return { ...mark, id }
  return hasEntriesAhead() ? { id, step: mark.step - 1 } : { id, step: mark.step + 1, before: latest.hash }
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
const visitOf = (hash: string) => wantedPath(hash) ?? pathOf(hash)
const pathOf = (hash: string) => hash.split('?')[0]?.slice(1)

function markEntry(entry: HistoryEntry): void {
  history.replaceState(stateOf(entry), '', entry.hash || '#')
}

const stateOf = ({ hash, ...mark }: HistoryEntry) => ({ qcEntry: mark })

const textOf = (value: unknown) => (typeof value === 'string' ? value : undefined)

function readMark(state: unknown): Mark | null {
  const { id, step, before, behind, leadsOut } = recordOf(recordOf(state).qcEntry)
  if (typeof id !== 'string' || typeof step !== 'number') return null
  return { id, step, leadsOut: leadsOut === true, before: textOf(before), behind: textOf(behind) }
}
