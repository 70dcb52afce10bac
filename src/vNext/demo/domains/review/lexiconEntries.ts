/*
 * Turns an untrusted list of blocklist entries into the form that is kept, or refuses it as a
 * whole. An entry passes through trimming and a check of its words, then gets a key under which
 * equal entries collide. Keys serve only to find duplicates; the result holds the trimmed words
 * with their case intact. Errors count entries and words from 1.
 */
import type { BlocklistEntry } from '../../../core/api/types'
import { refusal } from '../../engine/errors'
import { cutText } from '../../shared/cutText'

const LEXICON_MAX_ENTRIES = 2000
const LEXICON_TERM_MAX_CHARS = 100
/**
 * Also matches the empty string, but not tabs or line breaks; a term containing those is handled
 * like a non-English one.
 */
const PRINTABLE_ASCII = /^[ -~]*$/

const invalidEntries = (message: string) => refusal(400, 'INVALID_BLOCKLIST_ENTRIES', message)

/** Terms with the same key match the same texts. English terms match whole words, others any place. */
function lexiconTermKey(term: string): string {
  // The prefix keeps the two kinds apart. `Deep  Fake` becomes `a:deep fake`, while `换-脸` loses
  // its hyphen and becomes `c:换脸`.
  return PRINTABLE_ASCII.test(term)
    ? `a:${term.toLowerCase().replace(/\s+/g, ' ')}`
    : `c:${term
        .normalize('NFKC')
        .toLowerCase()
        .replace(/[^\p{L}\p{N}]/gu, '')}`
}

/** What is wrong with a trimmed term, or null. */
function termProblem(term: string): string | null {
  // Must come first, since an empty term would otherwise be reported as pure symbols.
  if (term === '') return '不能为空（trim 后没有内容）'
  // Counts code points, so a character stored as two UTF-16 units counts once.
  const length = Array.from(term).length
  if (length > LEXICON_TERM_MAX_CHARS) {
    return `「${cutText(term, 0, 20)}…」超长：${length} 字符 > 上限 ${LEXICON_TERM_MAX_CHARS}`
  }
  if (PRINTABLE_ASCII.test(term)) {
    return /[a-z\d]/i.test(term) ? null : `「${term}」是纯符号：英文词条需含字母或数字才能按整词匹配`
  }
  // Without a letter or digit the key would be empty, and such terms would all look alike.
  return /[\p{L}\p{N}]/u.test(term) ? null : `「${term}」只含标点或空白，归一化后为空，无法参与匹配`
}

function cleanTerm(text: string, label: string): string {
  const term = text.trim()
  const problem = termProblem(term)
  if (problem !== null) throw invalidEntries(`${label}${problem}`)
  return term
}

function cleanEntry(entry: unknown, number: number): BlocklistEntry {
  if (typeof entry === 'string') return cleanTerm(entry, `第 ${number} 条词条`)
  if (!Array.isArray(entry)) throw invalidEntries(`第 ${number} 条词条既不是字符串也不是字符串数组`)

  const label = `第 ${number} 条组合词条`
  // An empty list is refused here too, with a count of 0.
  if (entry.length < 2) {
    throw invalidEntries(`${label}只有 ${entry.length} 个词：组合条件至少要 2 个词（单个词请直接用普通词条）`)
  }
  return entry.map((word: unknown, index) => {
    const wordLabel = `${label}的第 ${index + 1} 个词`
    if (typeof word !== 'string') throw invalidEntries(`${wordLabel}不是字符串`)
    return cleanTerm(word, wordLabel)
  })
}

/** The order of a combination's words makes no difference. */
const entryKey = (entry: BlocklistEntry) =>
  typeof entry === 'string' ? lexiconTermKey(entry) : `combo:${entry.map(lexiconTermKey).sort().join(' ')}`

/** The entries as they are kept; refuses the whole list for the first one that could never match. */
export function validateLexiconEntries(entries: unknown): BlocklistEntry[] {
  if (!Array.isArray(entries)) {
    throw invalidEntries('entries 必须是数组（词条为字符串，组合词条为字符串数组）')
  }
  // Checked before the entries are looked at, so an oversized list costs no further work.
  if (entries.length > LEXICON_MAX_ENTRIES) {
    throw invalidEntries(`单分类最多 ${LEXICON_MAX_ENTRIES} 条词条，现有 ${entries.length} 条`)
  }
  // From key to the number of the entry that had it first, for the error message.
  const numbers = new Map<string, number>()
  return entries.map((raw: unknown, index) => {
    const entry = cleanEntry(raw, index + 1)
    // Needs the cleaned entry: ` NSFW ` and `nsfw` then share a key, and so do a combination and
    // its reverse. The second is refused with the number of the first.
    const key = entryKey(entry)
    const earlier = numbers.get(key)
    if (earlier !== undefined) {
      const shown = typeof entry === 'string' ? entry : entry.join('+')
      throw invalidEntries(
        `第 ${index + 1} 条词条「${shown}」与第 ${earlier} 条重复（大小写/繁简/空白差异视为同一条）`,
      )
    }
    numbers.set(key, index + 1)
    return entry
  })
}
