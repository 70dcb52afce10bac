import type { HLJSApi } from 'highlight.js'
import { ownCopy } from './ownCopy'

/** Nobody reads this much by its colours, and finding them would hold up the page. */
const LONGEST_COLOURED = 100_000
/** Some grammars read a word anew from each of its letters. */
const ENDLESS_WORD = /[\w$-]{2000}/

/** Coloured code as HTML; null for languages that the highlighter does not know. */
export function highlightCode(hljs: HLJSApi, code: string, language: string): string | null {
  if (!hljs.getLanguage(language) || code.length > LONGEST_COLOURED || ENDLESS_WORD.test(code)) return null
  return hljs.highlight(code, { language, ignoreIllegals: true }).value
}

/** "python" is written "Python", "js" "JavaScript"; one grammar may serve several languages. */
export function languageLabel(hljs: HLJSApi, language: string): string {
  const names = hljs.getLanguage(language)?.name?.split(/,\s*(?:also )?/) ?? []
  if (names.length === 1 && names[0]) return names[0]
  return names.find(name => name.toLowerCase() === language.toLowerCase()) ?? language
}

const PART_LENGTH = 3000
/** Minified code is one line, all of which is laid out anew for every piece that comes. */
const LONGEST_GROWING_LINE = 1000

export const isColouredLater = (growing: string): boolean => {
  // The reader ends every code with a line break.
  const end = growing.endsWith('\n') ? growing.length - 1 : growing.length
  return end - growing.lastIndexOf('\n', end - 1) > LONGEST_GROWING_LINE
}

/**
 * Code that is still being written, in parts that stay as they are while the last one grows: the colours of a
 * text over the border of two may be off until the block is complete.
 */
export function splitGrowingCode(code: string): readonly string[] {
  const parts: string[] = []
  let start = 0
  while (code.length - start > PART_LENGTH) {
    const end = code.indexOf('\n', start + PART_LENGTH) + 1
    if (end === 0) break
    parts.push(ownCopy(code.slice(start, end)))
    start = end
  }
  return [...parts, code.slice(start)]
}
