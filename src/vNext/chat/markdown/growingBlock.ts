import type { Code, List, RootContent, Table } from 'mdast'
import { parseMarkdown } from './syntax'

// An answer is often one long list, table or program. While such a block grows, only its end is parsed.

const OPENING_FENCE = /(?:[^\S\n]*\n)*(`{3,}|~{3,})[^\n`~]*\n/y

/** The code block that begins here and has not ended yet: its text needs no parser. */
export function readOpenCode(text: string, from: number): Code | null {
  OPENING_FENCE.lastIndex = from
  const [opening, fence = ''] = OPENING_FENCE.exec(text) ?? []
  if (!opening || text.includes('\r', from)) return null
  const code = text.slice(from + opening.length)
  if (new RegExp(`^ {0,3}${fence}`, 'm').test(code)) return null
  const [node] = parseMarkdown(opening)
  return node?.type === 'code' ? { ...node, value: code.replace(/\n$/, '') } : null
}

/** A list or table that may go on, and what of it no further text can change. */
export interface GrowingRows {
  /** The text of the settled part, from the start of the block. */
  readonly source: string
  /** What the parser must see before the rest, to read it as the same block. */
  readonly head: string
  readonly settled: List | Table
}

/** Parses the rest of the block and what follows it; null if the block turned out to be another. */
export function resumeRows({ source, head, settled }: GrowingRows, text: string, from: number) {
  const nodes = parseMarkdown(head + text.slice(from + source.length))
  const [first, ...others] = nodes
  if (first?.type === 'list' && settled.type === 'list' && first.ordered === settled.ordered) {
    const spread = first.spread || settled.spread
    const whole: List = { ...settled, spread, children: [...settled.children, ...first.children] }
    return { first, whole, others }
  }
  if (first?.type === 'table' && settled.type === 'table') {
    const whole: Table = { ...settled, children: [...settled.children, ...first.children.slice(1)] }
    return { first, whole, others }
  }
  return null
}

/**
 * What is settled of the block after it was parsed.
 * @param parsed the block as the last parse gave it, which may have begun in its middle
 */
export function settleRows(
  parsed: RootContent | undefined,
  text: string,
  from: number,
  before: GrowingRows | null,
): GrowingRows | null {
  if (parsed?.type === 'list') return settleItems(parsed, text, from, before)
  if (parsed?.type === 'table') return settleTableRows(parsed, text, from, before)
  return null
}

/** An item is settled once the first line of the next one is complete. */
function settleItems(list: List, text: string, from: number, before: GrowingRows | null): GrowingRows | null {
  const parsedFrom = from + (before?.source.length ?? 0)
  const lastLine = text.lastIndexOf('\n')
  const starts = list.children.map(({ position }) => {
    const { offset = 0, column = 1 } = position?.start ?? {}
    return parsedFrom + offset - column + 1
  })
  const open = starts.findLastIndex(start => start <= lastLine)
  const end = starts[open]
  if (open < 1 || end === undefined) return before

  // Whether blank lines part the items shows only with the next one in sight.
  const [parted] = parseMarkdown(text.slice(parsedFrom, text.indexOf('\n', end)))
  const earlier = before?.settled.type === 'list' ? before.settled : null
  const spread = earlier?.spread || (parted?.type === 'list' && parted.spread)
  const children = [...(earlier?.children ?? []), ...list.children.slice(0, open)]
  return {
    source: text.slice(from, end),
    head: '',
    settled: { ...(earlier ?? list), spread, children },
  }
}

/** A row is settled with its line. */
function settleTableRows(
  table: Table,
  text: string,
  from: number,
  before: GrowingRows | null,
): GrowingRows | null {
  const [heading, ...rows] = table.children
  const lineAfter = (offset: number) => text.indexOf('\n', offset) + 1
  const head =
    before?.head ?? text.slice(from, lineAfter(lineAfter(from + (heading?.position?.end.offset ?? 0))))
  const shift = from + (before ? before.source.length - head.length : 0)
  const ends = rows.map(({ position }) => lineAfter(shift + (position?.end.offset ?? 0)))
  const complete = ends.filter(end => end > 0)
  const end = complete.at(-1)
  if (end === undefined) return before
  const earlier =
    before?.settled.type === 'table' ? before.settled : { ...table, children: table.children.slice(0, 1) }
  return {
    source: text.slice(from, end),
    head,
    settled: { ...earlier, children: [...earlier.children, ...rows.slice(0, complete.length)] },
  }
}
