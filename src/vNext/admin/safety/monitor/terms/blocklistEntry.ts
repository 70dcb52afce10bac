import type { BlocklistEntry } from '../../../../core/api/types'

const MAX_LENGTH = 100

export const blocklistEntryText = (entry: BlocklistEntry): string =>
  typeof entry === 'string' ? entry : entry.join(' + ')

/** Words in any order make the same combination. The backend compares more loosely. */
export function sameBlocklistEntry(a: BlocklistEntry, b: BlocklistEntry): boolean {
  if (typeof a === 'string' || typeof b === 'string') return a === b
  const words = b.toSorted()
  return a.length === b.length && a.toSorted().every((word, index) => word === words[index])
}

type ParsedEntry =
  | { readonly entry: BlocklistEntry; readonly error: null }
  /** A text key. */
  | { readonly entry: null; readonly error: string }

const isTooLong = (word: string) => [...word].length > MAX_LENGTH

/** What was typed as one term: a plus sign joins words that must all occur. */
export function parseBlocklistEntry(text: string): ParsedEntry {
  const refuse = (error: string): ParsedEntry => ({ entry: null, error })
  const term = text.trim()
  if (!term) return refuse('词条不能为空')
  const words = term.split('+').map(word => word.trim())
  if (words.length === 1) {
    return isTooLong(term) ? refuse('单条词条不能超过 100 字符') : { entry: term, error: null }
  }
  if (words.includes('')) return refuse('组合词条「+」两侧都要有词（如：儿童+裸）')
  return words.some(isTooLong) ? refuse('组合里的单个词不能超过 100 字符') : { entry: words, error: null }
}

/** Order counts too: a list is saved as it stands. */
export const areSameEntries = (a: readonly BlocklistEntry[], b: readonly BlocklistEntry[]): boolean =>
  a.length === b.length &&
  a.every((entry, index) => {
    const other = b[index]
    return other !== undefined && sameBlocklistEntry(entry, other)
  })

const keysOf = (entries: readonly BlocklistEntry[]): ReadonlySet<string> => new Set(entries.map(keyOf))
const keyOf = (entry: BlocklistEntry): string =>
  typeof entry === 'string' ? entry : entry.toSorted().join('+')

/** What was edited here, together with what colleagues have saved since. */
export function mergeEntries(
  before: readonly BlocklistEntry[],
  edited: readonly BlocklistEntry[],
  saved: readonly BlocklistEntry[],
): BlocklistEntry[] {
  const [known, mine, theirs] = [keysOf(before), keysOf(edited), keysOf(saved)]
  return [
    ...edited.filter(entry => theirs.has(keyOf(entry)) || !known.has(keyOf(entry))),
    ...saved.filter(entry => !known.has(keyOf(entry)) && !mine.has(keyOf(entry))),
  ]
}
