import type { RootContent } from 'mdast'
import { parseMarkdown, type Target, targetName, visitNodes } from './syntax'

/** A paragraph, list, table or other part at the top level of an answer; the last one may hold the footnotes. */
export interface AnswerBlock {
  readonly kind: 'text' | 'footnotes'
  /** Where its first line begins. Stays the same while the block grows. */
  readonly start: number
  readonly source: string
  readonly nodes: readonly RootContent[]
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

/**
 * Reads an answer that grows. Each call takes the whole text so far and gives its blocks as a parser would
 * find them in the whole text, but parses only the end: blocks that no further text can change stay the same
 * objects. Only a link target that arrives late has the blocks parsed again that point to it.
 */
export function createAnswerReader(): (text: string) => readonly AnswerBlock[] {
  let settled: readonly AnswerBlock[] = []
  let settledText = ''
  let footnotes: AnswerBlock | null = null

  return text => {
    const hasGrown = text.slice(0, settledText.length) === settledText
    const kept = hasGrown ? settled : stillValid(settled, text)
    const open = parseBlocks(
      text,
      endOf(kept),
      kept.flatMap(({ targets }) => targets),
    )
    const { blocks, named } = linkBlocks(kept, open)
    settled = blocks.slice(0, kept.length + countSettled(open, text))
    settledText = text.slice(0, endOf(settled))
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
  return blocks.slice(0, Math.max(0, changed - 1))
}

function parseBlocks(text: string, from: number, known: readonly Target[]): readonly AnswerBlock[] {
  const groups = new Map<number, RootContent[]>()
  for (const node of parseMarkdown(text.slice(from), known)) {
    const { offset = 0, column = 1 } = node.position?.start ?? {}
    // A heading that follows a link target without a blank line claims the target's line too.
    const start = groups.size === 0 ? from : from + offset - column + 1
    groups.set(start, [...(groups.get(start) ?? []), node])
  }
  const starts = [...groups.keys()]
  return [...groups].map(([start, nodes], index) => {
    const source = text.slice(start, starts[index + 1])
    return {
      kind: 'text',
      start,
      source,
      nodes,
      targets: targetsIn(nodes, source),
      links: [],
      notesBefore: [],
    }
  })
}

/** How many of the last blocks are settled: all before the last place that no further text can close up. */
function countSettled(blocks: readonly AnswerBlock[], text: string): number {
  const lastLine = text.lastIndexOf('\n')
  const end = blocks.findLastIndex(({ start, source }, index) => {
    const before = blocks[index - 1]?.source
    if (before === undefined || start > lastLine) return false
    return /\n[^\S\n]*\n$/.test(before) || ENDS_ITSELF.test(before) || ENDS_OTHERS.test(source)
  })
  return Math.max(0, end)
}

/** Gives every block the targets that it points to, wherever they stand, and the number of its first footnote. */
function linkBlocks(settled: readonly AnswerBlock[], open: readonly AnswerBlock[]) {
  const blocks = [...settled, ...open]
  const targets = new Map<string, Target>()
  for (const target of blocks.flatMap(block => block.targets)) {
    // Of two targets with one name the first holds.
    if (!targets.has(targetName(target))) targets.set(targetName(target), target)
  }
  const named: string[] = []
  if (targets.size === 0 && settled.every(({ links }) => links.length === 0)) return { blocks, named }

  const linked = blocks.map((block, index) => {
    const links = [...targets.values()].filter(target => mentions(block, target))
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
    : { kind: 'footnotes', start: -1, source: '', nodes, targets: [], links, notesBefore: named }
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

/** Says yes too often rather than not often enough: a needless yes costs one parse. */
function mentions({ source }: AnswerBlock, target: Target): boolean {
  return source.includes('[') && compact(source).includes(`[${compact(targetName(target))}]`)
}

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
