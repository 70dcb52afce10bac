import { createCodeReader, MAX_NESTING } from './codeReader'
import { splitOutsideCode } from './prepareMarkdown'

const CONTAINER = String.raw`[ \t]*(?:>|[-*+](?=[ \t])|\d{1,9}[.)](?=[ \t]))`
const DEEP_LINE = new RegExp(`^(?:${CONTAINER}){${MAX_NESTING}}[ \\t]*\\d{0,9}(?=[->*+.)])`, 'gm')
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
  DEEP_LINE.lastIndex = 0
  return DEEP_LINE.test(calm) ? splitOutsideCode(calm, limitNesting) : calm
}

const limitNesting = (text: string): string => text.replace(DEEP_LINE, '$&\\')
