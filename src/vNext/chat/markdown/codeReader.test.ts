import { expect, it } from 'vitest'
import { createCodeReader, type Stretch } from './codeReader'
import { parseMarkdown, visitNodes } from './syntax'

const TOKENS = [
  'a',
  ' b',
  '`',
  '``',
  '```',
  '~~~',
  '````',
  '\n',
  '\n\n',
  '\n```\n',
  '    ',
  '  ',
  '- ',
  '1. ',
]
const MORE_TOKENS = ['2. ', '> ', '# ', '---', '\\', '| a |', '\n|-|\n', '文']

/** The same texts in every run. */
function createTexts() {
  let seed = 1
  const random = (count: number) => {
    seed = (seed * 48271) % 2147483647
    return seed % count
  }
  const tokens = [...TOKENS, ...MORE_TOKENS]
  return () => Array.from({ length: 4 + random(12) }, () => tokens[random(tokens.length)] ?? '').join('')
}

function codeByParser(text: string): Stretch[] {
  const code: Stretch[] = []
  for (const root of parseMarkdown(text)) {
    visitNodes(root, ({ type, position }) => {
      if (type === 'code' || type === 'inlineCode') {
        code.push({ start: position?.start.offset ?? 0, end: position?.end.offset ?? 0 })
      }
      return true
    })
  }
  return code
}

/** The text with its code struck out. */
const outside = (text: string, code: readonly Stretch[]) =>
  Array.from({ length: text.length }, (_, at) =>
    code.some(({ start, end }) => start <= at && at < end) ? '' : text.charAt(at),
  )
    .join('')
    .replace(/[^a-z文\\]/g, '')

it('finds code where the parser finds it, at every length of a text', () => {
  const nextText = createTexts()
  for (let count = 0; count < 400; count++) {
    const text = nextText()
    const readCode = createCodeReader()
    for (let length = 1; length <= text.length; length += 5) readCode(text.slice(0, length))
    expect(outside(text, readCode(text).code), JSON.stringify(text)).toBe(outside(text, codeByParser(text)))
  }
})
