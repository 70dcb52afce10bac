import type { SearchSource } from '../../core/api/types'
import { createCodeReader } from './codeReader'
import { widenOuterFences } from './outerFence'
import { ownCopy } from './ownCopy'

/**
 * An answer as the renderer takes it: formulas between dollar signs, citation marks as links.
 * @param isGrowing the answer is still being written
 */
export function prepareMarkdown(
  answer: string,
  sources: readonly SearchSource[] = [],
  isGrowing = false,
): string {
  const text = widenOuterFences(answer, isGrowing)
  const withFormulas = text.includes('\\') ? splitOutsideCode(text, useDollarSigns, isGrowing) : text
  return sources.length === 0
    ? withFormulas
    : splitOutsideCode(withFormulas, citationLinker(sources), isGrowing)
}

/** @param next the first character of the code that follows, if any does */
type Change = (stretch: string, next?: string) => string

interface Repair {
  readonly readCode: ReturnType<typeof createCodeReader>
  /** What the change made of the last text, up to its last settled code: an answer that grows need not start over. */
  done: { readonly source: string; readonly changed: string }
}

const NOTHING_DONE = { source: '', changed: '' }
const repairs = new WeakMap<Change, Repair>()

/**
 * Applies a change to everything but code.
 * @param isGrowing code that the last line has not closed yet is code too
 */
export function splitOutsideCode(text: string, change: Change, isGrowing = false): string {
  const repair = repairs.get(change) ?? { readCode: createCodeReader(), done: NOTHING_DONE }
  repairs.set(change, repair)
  const { code, settledEnd, openSpan } = repair.readCode(text)
  const { source, changed } = text.startsWith(repair.done.source) ? repair.done : NOTHING_DONE
  let result = changed
  let position = source.length
  repair.done = { source, changed }
  for (const { start, end } of code) {
    if (start < position) continue
    result += ownCopy(change(text.slice(position, start), text[start]) + codeBetween(text, start, end))
    position = end
    if (end <= settledEnd) repair.done = { source: text.slice(0, end), changed: result }
  }
  const end = isGrowing ? (openSpan ?? text.length) : text.length
  return result + change(text.slice(position, end), text[end]) + text.slice(end)
}

/** The row of a table has another one above or below it. */
const TWO_ROWS = /^[ \t>]*\|.*\n[ \t>]*\|/

/** In a table a bar ends the cell, also in the middle of "`a || b`". Code blocks stay as they are. */
function codeBetween(text: string, start: number, end: number): string {
  const code = text.slice(start, end)
  if (!/^`.*\|.*$/.test(code)) return code
  const line = text.lastIndexOf('\n', start) + 1
  const lineAbove = text.lastIndexOf('\n', line - 2) + 1
  const isInTable = TWO_ROWS.test(text.slice(lineAbove)) || TWO_ROWS.test(text.slice(line))
  return isInTable ? code.replace(/(?<!\\)\|/g, '\\|') : code
}

const linkers = new WeakMap<readonly SearchSource[], Change>()

function citationLinker(sources: readonly SearchSource[]): Change {
  const linker = linkers.get(sources) ?? (stretch => linkCitations(stretch, sources))
  linkers.set(sources, linker)
  return linker
}

export function linkCitations(text: string, sources: readonly SearchSource[]): string {
  // What stands before a parenthesis is a link already.
  return text.replace(/\[(\d+)\](?!\()/g, (mark, number) => {
    const source = sources.find(({ index }) => index === Number(number))
    return source?.url ? `[${mark}](${linkTarget(source.url)})` : mark
  })
}

/**
 * A formula between marks, or one of several lines that stands in the text without any. An opening mark without its
 * counterpart reaches to the end: what follows may be its formula.
 */
const DISPLAYED_FORMULA =
  /(?:\$\$|\\\[)[\s\S]*?(?:\$\$|\\\]|(?![\s\S]))|^([ \t>]*)\\begin\{((?:equation|align|gather)\*?)\}[\s\S]{1,5000}?\\end\{\2\}/gm

const markBareFormulas = (text: string): string =>
  text.replace(DISPLAYED_FORMULA, (formula, indent, name) =>
    name ? `${indent}$$\n${formula}\n${indent}$$` : formula,
  )

const useDollarSigns = (text: string): string =>
  replaceMarks(replaceMarks(markBareFormulas(text), '\\[', '\\]', '$$'), '\\(', '\\)', '$')

/** Each closing mark belongs to the last opening one before it; a lone one opens nothing. */
function replaceMarks(text: string, opening: string, closing: string, sign: string): string {
  let result = ''
  let position = 0
  let open = -1
  // Two backslashes are a new line within a formula, whatever bracket follows them.
  for (const { 0: mark, index } of text.matchAll(/\\[\s\S]/g)) {
    if (mark === opening) open = index
    if (mark !== closing || open < 0) continue
    // An amount, as in "x + $30", but not in "\text{if $0 < x$}".
    const source = text.slice(open + opening.length, index).replace(/(?<!\\)\$(?=\d[^$]*(?:\$\d|$))/g, '\\$')
    // With blanks beside its dollar signs a formula within the text could be two prices.
    const formula = sign === '$' ? source.trim() : source
    // It ends with its paragraph.
    if (formula && (sign === '$$' || !/\n[^\S\n]*\n/.test(formula))) {
      result += text.slice(position, open) + sign + formula + sign
      position = index + closing.length
    }
    open = -1
  }
  return result + text.slice(position)
}

/** Without the characters that would end the address early. */
function linkTarget(url: string): string {
  return url
    .trim()
    .replace(/[\s()<>\\]/g, character => `%${character.charCodeAt(0).toString(16).toUpperCase()}`)
}
