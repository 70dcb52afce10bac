import type { BlocklistCategory, BlocklistEntry } from '../../../../core/api/types'
import { mergeLists, type SharedFields } from '../../../../shell/kit/data/mergeChanges'

const MAX_LENGTH = 100

export const blocklistEntryText = (entry: BlocklistEntry): string =>
  typeof entry === 'string' ? entry : entry.join(' + ')

/** Words in any order make the same combination. The backend compares more loosely. */
const keyOf = (entry: BlocklistEntry): string =>
  JSON.stringify(typeof entry === 'string' ? entry : entry.toSorted())

export const sameBlocklistEntry = (a: BlocklistEntry, b: BlocklistEntry): boolean => keyOf(a) === keyOf(b)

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

/** The entries of one list while they are edited. */
export interface TermsForm {
  readonly entries: readonly BlocklistEntry[]
}

export const termsForm = (list: BlocklistCategory | null): TermsForm => ({ entries: list?.entries ?? [] })

export const TERMS_FIELDS: SharedFields<TermsForm> = {
  // Their order counts too: a list is saved as it stands.
  entries: { label: '', meaning: entries => entries.map(keyOf), merge: mergeLists(keyOf) },
}
