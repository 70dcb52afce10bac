import type { DocBlock } from './docBlocks'

const MAX_START = 2_147_483_647

export interface WordList {
  readonly reference: string
  /** The first number of each level that the list uses. */
  readonly starts: Map<number, number>
}

type ListItem = Extract<DocBlock, { kind: 'ordered' }>

/**
 * Which numbered list each ordered item belongs to. Word counts by itself, so a list that begins again at 1
 * must be another list.
 */
export function assignWordLists(blocks: readonly DocBlock[]): ReadonlyMap<ListItem, WordList> {
  const lists = new Map<ListItem, WordList>()
  let open: WordList | null = null
  let count = 0
  let lastNumber = 0
  for (const block of blocks) {
    if (block.kind === 'bullet') continue
    if (block.kind !== 'ordered') {
      open = null
      continue
    }
    const number = startNumber(block.num)
    const isTop = block.indent === 0
    if (!open || (isTop && number === 1 && lastNumber > 1)) {
      open = { reference: `ordered-${count++}`, starts: new Map() }
      lastNumber = 0
    }
    if (isTop) lastNumber = number
    if (!open.starts.has(block.indent)) open.starts.set(block.indent, number)
    lists.set(block, open)
  }
  return lists
}

const startNumber = (digits: string): number => Math.min(MAX_START, Math.max(1, Number(digits) || 1))
