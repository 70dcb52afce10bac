import { widenOuterFences } from '../markdown/outerFence'
import { latexToText } from './latexToText'
import { isTableHead, splitTableRow } from './tableRow'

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

/** The blocks of an answer, read line by line: in a chat a new line means a new line. */
export function parseDocLines(markdown: string): DocBlock[] {
  const lines = widenOuterFences(markdown, false).split('\n')
  const blocks: DocBlock[] = []
  /** The items that the line lies in. */
  let items: { readonly start: number; readonly indent: Indent }[] = []
  let at = 0
  while (at < lines.length) {
    const line = lines[at++] ?? ''
    const text = line.trim()
    if (!text) continue
    const start = line.replaceAll('\t', '    ').search(/\S/)
    items = items.filter(item => item.start + 2 <= start)

    const fence = /^`{3,}(?=[^`]*$)/.exec(text)?.[0]
    if (fence) {
      const end = indexFrom(lines, at, next => next.startsWith(fence) && /^`+$/.test(next)) ?? lines.length
      const code = lines.slice(at, end)
      // Within an item code is indented like its marks, or less.
      const margin = code
        .map(next => next.search(/\S/))
        .reduce((least, width) => (width < 0 ? least : Math.min(least, width)), line.search(/\S/))
      blocks.push({ kind: 'code', lines: code.map(next => next.slice(margin)) })
      at = end + 1
      continue
    }
    const formula = readFormula(lines, at - 1)
    if (formula) {
      const latex = formula.latex.trim()
      if (latex) blocks.push({ kind: 'math', latex, text: latexToText(latex) })
      if (formula.rest) blocks.push(readLine(formula.rest, 0))
      at = formula.next
    } else if (isTableHead(text, lines[at])) {
      // Below a head with an outer bar every row begins or ends with one, and all else is no row: "> A | B".
      const bar = text.startsWith('|') ? /^\||\|$/ : /^(?!>).*\|/
      const end = indexFrom(lines, at + 1, next => !bar.test(next)) ?? lines.length
      const rows = [line, ...lines.slice(at + 1, end)].map(splitTableRow)
      blocks.push({ kind: 'table', rows, aligns: splitTableRow(lines[at] ?? '').map(columnAlign) })
      at = end
    } else if (/^={3,}$/.test(lines[at]?.trim() ?? '')) {
      blocks.push({ kind: 'heading', level: 1, text })
      at += 1
    } else {
      const outer = items.at(-1)
      const indent = Math.min(2, outer ? outer.indent + 1 : Math.floor(start / 2)) as Indent
      const block = readLine(text, indent)
      // "1) a" stays a text, but what stands below it lies in it.
      if ('indent' in block || /^\d+\)\s/.test(text)) items.push({ start, indent })
      // Code that has no marks keeps its indentation, and its comments are no headings.
      const isCode = start > 3 && items.length === 0
      blocks.push(isCode ? { kind: 'para', text: line.trimEnd() } : block)
    }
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

function readLine(text: string, indent: Indent): DocBlock {
  if (/^([-*_])(?: *\1){2,}$/.test(text)) return { kind: 'hr' }

  const heading = /^(#{1,6})\s+(.+)$/.exec(text)
  if (heading) {
    return { kind: 'heading', level: heading[1]?.length as 1 | 2 | 3 | 4 | 5 | 6, text: heading[2] ?? '' }
  }
  const bullet = /^[-*+•]\s+(.+)$/.exec(text)
  if (bullet) return { kind: 'bullet', text: bullet[1] ?? '', indent }

  const ordered = /^(\d+)[.、]\s+(.+)$/.exec(text)
  if (ordered) return { kind: 'ordered', num: ordered[1] ?? '', text: ordered[2] ?? '', indent }
  return text.startsWith('>') ? { kind: 'quote', text: text.slice(1).trimStart() } : { kind: 'para', text }
}

function columnAlign(cell: string): ColumnAlign {
  if (!cell.endsWith(':')) return 'left'
  return cell.startsWith(':') ? 'center' : 'right'
}
