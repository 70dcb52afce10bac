import type { RootContent } from 'mdast'
import { type GrowingRows, readOpenCode, resumeRows, settleRows } from './growingBlock'
import { ownCopy } from './ownCopy'
import { parseMarkdown, type Target, targetName, visitNodes } from './syntax'

/** A paragraph, list, table or other part at the top level of an answer; the last one may hold the footnotes. */
export interface AnswerBlock {
  readonly kind: 'text' | 'footnotes'
  /** Where its first line begins. Stays the same while the block grows. */
  readonly start: number
  readonly source: string
  readonly nodes: readonly RootContent[]
  /** Whatever stands in square brackets: it may name a target. */
  readonly labels: readonly string[]
  /** What stands in this block for links and footnotes anywhere to point to. */
  readonly targets: readonly Target[]
  /** What stands elsewhere in the answer and is pointed to from here. */
  readonly links: readonly Target[]
  /** The footnotes that were named before this block, in order and as often as they were named. */
  readonly notesBefore: readonly string[]
}

/** Blocks whose own last line ends them. */
const ENDS_ITSELF = /^ {0,3}(?:#{1,6}\s|```|~~~|\$\$[^\S\n]*\n)/
/** Blocks whose first line ends what stands before it. */
const ENDS_OTHERS = /^ {0,3}(?:#{1,6}\s|```|~~~|\$\$[^\S\n]*\n|>|[-*+] |1[.)] )/

/** A block may be settled by the mark that begins the next one, and a "$$" can still turn out to be two prices. */
const NEXT_MARK_LENGTH = 3

/**
 * Reads an answer that grows. Each call takes the whole text so far and gives its blocks as a parser would
 * find them in the whole text, but parses only the end: blocks that no further text can change stay the same
 * objects. Only a link target that arrives late has the blocks parsed again that point to it.
 */
export function createAnswerReader(): (text: string) => readonly AnswerBlock[] {
  let settled: readonly AnswerBlock[] = []
  let settledText = ''
  let rows: GrowingRows | null = null
  let footnotes: AnswerBlock | null = null

  return text => {
    const hasGrown = text.slice(0, settledText.length) === settledText
    const kept = hasGrown ? settled : stillValid(settled, text)
    const known = kept.flatMap(({ targets }) => targets)
    const from = endOf(kept)
    // Link targets may change what stands before them, so such an end is read as a whole.
    const canResume = hasGrown && known.length === 0 && !text.includes(']:', from)
    const open = parseOpenEnd(text, from, known, canResume ? rows : null)
    const { blocks, named } = linkBlocks(kept, open.blocks)
    const count = countSettled(open.blocks, text)
    settled = blocks.slice(0, kept.length + count)
    settledText = text.slice(0, endOf(settled) + NEXT_MARK_LENGTH)
    rows = count === 0 ? open.rows : null
    footnotes = collectFootnotes(blocks, named, footnotes)
    return footnotes ? [...blocks, footnotes] : blocks
  }
}

function endOf(blocks: readonly AnswerBlock[]): number {
  const last = blocks.at(-1)
  return last ? last.start + last.source.length : 0
}

/** The blocks that the text still begins with. */
function stillValid(blocks: readonly AnswerBlock[], text: string): readonly AnswerBlock[] {
  const changed = blocks.findIndex(({ start, source }) => !text.startsWith(source, start))
  // Where a block ends depends on the next one, so the last one before a change is read again.
  return blocks.slice(0, Math.max(0, (changed < 0 ? blocks.length : changed) - 1))
}

interface OpenEnd {
  readonly blocks: readonly AnswerBlock[]
  readonly rows: GrowingRows | null
}

function parseOpenEnd(
  text: string,
  from: number,
  known: readonly Target[],
  rows: GrowingRows | null,
): OpenEnd {
  const code = readOpenCode(text, from)
  if (code) return { blocks: [createBlock(from, text.slice(from), [code])], rows: null }

  const isSame = rows && text.startsWith(rows.source, from)
  const resumed = isSame ? resumeRows(rows, text, from) : null
  if (rows && resumed) {
    const { first, whole, others } = resumed
    const shift = from + rows.source.length - rows.head.length
    return {
      blocks: toBlocks([whole, ...others], text, from, shift),
      rows: settleRows(first, text, from, rows),
    }
  }
  const nodes = parseMarkdown(text.slice(from), known)
  return { blocks: toBlocks(nodes, text, from, from), rows: settleRows(nodes[0], text, from, null) }
}

/** @param shift where in the text the parser's offsets begin */
function toBlocks(
  nodes: readonly RootContent[],
  text: string,
  from: number,
  shift: number,
): readonly AnswerBlock[] {
  const groups = new Map<number, RootContent[]>()
  for (const node of nodes) {
    const { offset = 0, column = 1 } = node.position?.start ?? {}
    // A heading that follows a link target without a blank line claims the target's line too.
    const start = groups.size === 0 ? from : shift + offset - column + 1
    groups.set(start, [...(groups.get(start) ?? []), node])
  }
  const starts = [...groups.keys()]
  return [...groups].map(([start, group], index) =>
    createBlock(start, text.slice(start, starts[index + 1]), group),
  )
}

// A label holds no brackets of its own, unless a backslash disarms them.
const LABEL = /\[((?:\\.|[^[\]\\])+)\]/gs

function createBlock(start: number, text: string, nodes: readonly RootContent[]): AnswerBlock {
  const source = ownCopy(text)
  const labels = source.includes('[')
    ? Array.from(source.matchAll(LABEL), ([, label = '']) => compact(label))
    : []
  return {
    kind: 'text',
    start,
    source,
    nodes,
    labels,
    targets: targetsIn(nodes, source),
    links: [],
    notesBefore: [],
  }
}

/** How many of the last blocks are settled: all before the last place that no further text can close up. */
function countSettled(blocks: readonly AnswerBlock[], text: string): number {
  const lastLine = text.lastIndexOf('\n')
  const end = blocks.findLastIndex(({ start, source, nodes }, index) => {
    const before = blocks[index - 1]?.source
    if (before === undefined || start > lastLine) return false
    // A table is one only by its second line.
    if (nodes[0]?.type === 'table' && text.indexOf('\n', text.indexOf('\n', start) + 1) > 0) return true
    return /\n[^\S\n]*\n$/.test(before) || ENDS_ITSELF.test(before) || ENDS_OTHERS.test(source)
  })
  return Math.max(0, end)
}

/** Gives every block the targets that it points to, wherever they stand, and the number of its first footnote. */
function linkBlocks(settled: readonly AnswerBlock[], open: readonly AnswerBlock[]) {
  const blocks = [...settled, ...open]
  const targets = new Map<string, Target>()
  for (const target of blocks.flatMap(block => block.targets)) {
    const name = compact(targetName(target))
    // Of two targets with one name the first holds.
    if (!targets.has(name)) targets.set(name, target)
  }
  const named: string[] = []
  if (targets.size === 0 && settled.every(({ links }) => links.length === 0)) return { blocks, named }

  const linked = blocks.map((block, index) => {
    const links = [...new Set(block.labels)].flatMap(label => targets.get(label) ?? [])
    const isParsedWithThem = index >= settled.length || isSameList(links, block.links, isSameTarget)
    const nodes = isParsedWithThem ? block.nodes : parseMarkdown(block.source, links)
    const notes = nodes.flatMap(footnotesNamedIn)
    const notesBefore = notes.length > 0 ? [...named] : []
    named.push(...notes)
    const isSame =
      nodes === block.nodes && index < settled.length && isSameList(notesBefore, block.notesBefore)
    return isSame ? block : { ...block, nodes, targets: targetsIn(nodes, block.source), links, notesBefore }
  })
  return { blocks: linked, named }
}

function collectFootnotes(
  blocks: readonly AnswerBlock[],
  named: readonly string[],
  previous: AnswerBlock | null,
): AnswerBlock | null {
  if (named.length === 0) return null
  const targets = blocks.flatMap(block => block.targets)
  const nodes = targets.filter(({ type }) => type === 'footnoteDefinition')
  const links = targets.filter(({ type }) => type === 'definition')
  const isSame =
    previous &&
    isSameList(nodes, previous.nodes) &&
    isSameList(links, previous.links) &&
    isSameList(named, previous.notesBefore)
  return isSame
    ? previous
    : { kind: 'footnotes', start: -1, source: '', nodes, labels: [], targets: [], links, notesBefore: named }
}

function targetsIn(nodes: readonly RootContent[], source: string): readonly Target[] {
  const targets: Target[] = []
  if (!source.includes(']:')) return targets
  for (const root of nodes) {
    visitNodes(root, node => {
      if (node.type === 'definition' || node.type === 'footnoteDefinition') targets.push(node)
      return true
    })
  }
  return targets
}

/** Footnotes within footnotes are counted where those are shown. */
function footnotesNamedIn(root: RootContent): readonly string[] {
  const names: string[] = []
  visitNodes(root, node => {
    if (node.type === 'footnoteReference') names.push(node.identifier.toUpperCase())
    return node.type !== 'footnoteDefinition'
  })
  return names
}

/** A label may run over the lines of a quotation. Too many matches do no harm: they cost one parse. */
const compact = (text: string): string => text.replace(/[\s>]+/g, '').toUpperCase()

function isSameTarget(a: Target, b: Target): boolean {
  if (targetName(a) !== targetName(b)) return false
  return a.type !== 'definition' || b.type !== 'definition' || (a.url === b.url && a.title === b.title)
}

function isSameList<T>(
  a: readonly T[],
  b: readonly T[],
  isSame: (a: T, b: T) => boolean = Object.is,
): boolean {
  return a.length === b.length && a.every((item, index) => isSame(item, b[index] as T))
}
