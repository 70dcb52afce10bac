import { latexToText } from './latexToText'
import { splitTableRow } from './tableRow'

export type ColumnAlign = 'left' | 'center' | 'right'
type Indent = 0 | 1 | 2

export type DocBlock =
  | { readonly kind: 'code'; readonly lines: readonly string[] }
  | {
      readonly kind: 'math'
      readonly latex: string
      /** For files without equations. */
      readonly text: string
    }
  | {
      readonly kind: 'table'
      /** The header first. */
      readonly rows: readonly (readonly string[])[]
      readonly aligns: readonly ColumnAlign[]
    }
  | { readonly kind: 'hr' }
  | { readonly kind: 'heading'; readonly level: 1 | 2 | 3 | 4 | 5 | 6; readonly text: string }
  | { readonly kind: 'bullet'; readonly text: string; readonly indent: Indent }
  | { readonly kind: 'ordered'; readonly num: string; readonly text: string; readonly indent: Indent }
  | { readonly kind: 'quote'; readonly text: string }
  | { readonly kind: 'para'; readonly text: string }

const FENCE = '```'
const TABLE_SEPARATOR = /^(?=.*-)(?=.*\|)\|?[\s:|-]+\|?$/

const isTableLine = (line: string): boolean => line.length > 1 && line.startsWith('|') && line.endsWith('|')

/** The blocks of an answer, read line by line: in a chat a new line means a new line. */
export function parseDocLines(markdown: string): DocBlock[] {
  const lines = markdown.split('\n')
  const blocks: DocBlock[] = []
  let at = 0
  while (at < lines.length) {
    const line = lines[at++] ?? ''
    const text = line.trim()
    if (!text) continue

    if (text.startsWith(FENCE)) {
      const end = indexFrom(lines, at, next => next.startsWith(FENCE)) ?? lines.length
      blocks.push({ kind: 'code', lines: lines.slice(at, end) })
      at = end + 1
      continue
    }
    const formula = readFormula(lines, at - 1)
    if (formula) {
      const latex = formula.latex.trim()
      if (latex) blocks.push({ kind: 'math', latex, text: latexToText(latex) })
      if (formula.rest) blocks.push(readLine(formula.rest))
      at = formula.next
    } else if (isTableLine(text) && TABLE_SEPARATOR.test(lines[at]?.trim() ?? '')) {
      const end = indexFrom(lines, at + 1, next => !isTableLine(next)) ?? lines.length
      const rows = [line, ...lines.slice(at + 1, end)].map(splitTableRow)
      blocks.push({ kind: 'table', rows, aligns: splitTableRow(lines[at] ?? '').map(columnAlign) })
      at = end
    } else blocks.push(readLine(line.trimEnd()))
  }
  return blocks
}

function indexFrom(lines: readonly string[], from: number, test: (text: string) => boolean): number | null {
  for (let at = from; at < lines.length; at++) if (test(lines[at]?.trim() ?? '')) return at
  return null
}

interface Formula {
  readonly latex: string
  /** What follows the formula on its own line. */
  readonly rest: string
  readonly next: number
}

/** The display formula that begins on this line; null without one, or where it never ends. */
function readFormula(lines: readonly string[], at: number): Formula | null {
  const text = lines[at]?.trim() ?? ''
  const endMark = text.startsWith('$$') ? '$$' : text.startsWith('\\[') ? '\\]' : null
  if (!endMark) return null
  const first = text.slice(2)
  const closed = first.indexOf(endMark)
  if (closed >= 0) {
    return { latex: first.slice(0, closed), rest: first.slice(closed + 2).trim(), next: at + 1 }
  }
  const end = indexFrom(lines, at + 1, line => line.endsWith(endMark))
  if (end === null) return null
  const last = lines[end]?.trim().slice(0, -2) ?? ''
  const latex = [first, ...lines.slice(at + 1, end), last].filter(Boolean).join('\n')
  return { latex, rest: '', next: end + 1 }
}

function readLine(line: string): DocBlock {
  const text = line.trim()
  if (/^([-*_])(?: *\1){2,}$/.test(text)) return { kind: 'hr' }

  const heading = /^(#{1,6})\s+(.+)$/.exec(text)
  if (heading) {
    return { kind: 'heading', level: heading[1]?.length as 1 | 2 | 3 | 4 | 5 | 6, text: heading[2] ?? '' }
  }
  const bullet = /^(\s*)[-*•]\s+(.+)$/.exec(line)
  if (bullet) return { kind: 'bullet', text: bullet[2] ?? '', indent: indentOf(bullet[1] ?? '') }

  const ordered = /^(\s*)(\d+)[.、]\s+(.+)$/.exec(line)
  if (ordered) {
    const indent = indentOf((ordered[1] ?? '').replaceAll('\t', '    '))
    return { kind: 'ordered', num: ordered[2] ?? '', text: ordered[3] ?? '', indent }
  }
  return text.startsWith('>') ? { kind: 'quote', text: text.slice(1).trimStart() } : { kind: 'para', text }
}

const indentOf = (space: string): Indent => Math.min(2, Math.floor(space.length / 2)) as Indent

function columnAlign(cell: string): ColumnAlign {
  if (!cell.endsWith(':')) return 'left'
  return cell.startsWith(':') ? 'center' : 'right'
}
