import type { DocBlock } from './docBlocks'

const MAX_START = 2_147_483_647

export interface WordList {
  readonly reference: string
  readonly start: number
}

type ListItem = Extract<DocBlock, { kind: 'ordered' }>

/**
 * Which numbered list each ordered item belongs to. Word counts by itself, so an item that does not count on from
 * the one before begins another list.
 */
export function assignWordLists(blocks: readonly DocBlock[]): ReadonlyMap<ListItem, WordList> {
  const lists = new Map<ListItem, WordList>()
  /** The last item of each level. */
  let open: (ListItem | undefined)[] = []
  let count = 0
  for (const block of blocks) {
    if (block.kind !== 'bullet' && block.kind !== 'ordered') {
      open = []
      continue
    }
    // What lay within the item before ends with it.
    open.length = Math.min(open.length, block.indent + 1)
    if (block.kind === 'bullet') continue
    const before = open[block.indent]
    const known = before && countsOn(before, block) ? lists.get(before) : undefined
    lists.set(block, known ?? { reference: `ordered-${count++}`, start: startNumber(block.num) })
    open[block.indent] = block
  }
  return lists
}

const countsOn = (before: ListItem, item: ListItem): boolean =>
  item.num === before.num || Number(item.num) === Number(before.num) + 1

const startNumber = (digits: string): number => Math.min(MAX_START, Math.max(1, Number(digits) || 1))
