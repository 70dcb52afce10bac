import { createCodeReader, MAX_NESTING } from './codeReader'
import { splitOutsideCode } from './prepareMarkdown'

const CONTAINER = String.raw`[ \t]*(?:>|[-*+](?=[ \t])|\d{1,9}[.)](?=[ \t]))`
const DEEP_LINE = new RegExp(`^(?:${CONTAINER}){${MAX_NESTING}}[ \\t]*\\d{0,9}(?=[->*+.)])`, 'gm')
/** A line of equals signs makes a heading of the one above it. Thousands of those take a parser half a minute. */
const UNDERLINE = /^[ \t>]*(?==+[ \t]*\r?$)/gm
const MAX_UNDERLINES = 200
const MEANINGFUL = /[\\`*_[\]$<~!&@:.]/g

const readCode = createCodeReader()

/**
 * Shows as they stand the marks that no writer means: a parser spends minutes on thousands of them in one
 * paragraph, and runs out of stack where quotations hold quotations without end.
 */
export function disarmMarks(text: string): string {
  const { crowded } = readCode(text)
  let calm = ''
  let position = 0
  for (const { start, end } of crowded) {
    calm += text.slice(position, start) + text.slice(start, end).replace(MEANINGFUL, '\\$&')
    position = end
  }
  calm += text.slice(position)
  if ((calm.match(UNDERLINE)?.length ?? 0) > MAX_UNDERLINES) calm = splitOutsideCode(calm, withoutUnderlines)
  DEEP_LINE.lastIndex = 0
  return DEEP_LINE.test(calm) ? splitOutsideCode(calm, limitNesting) : calm
}

const withoutUnderlines = (text: string): string => text.replace(UNDERLINE, '$&\\')

const limitNesting = (text: string): string => text.replace(DEEP_LINE, '$&\\')
