import { type AnswerBlock, createAnswerReader } from './answer'

/** Longer than this, and whoever types meanwhile feels it. */
const SLOW_MS = 50

/**
 * Reads an answer that grows, in moments. A block that takes longer is shown plainly until something follows it;
 * the first time may be chance, or a library that has just arrived.
 */
export function createPatientReader(now: () => number = () => performance.now()) {
  const read = createAnswerReader()
  let known = ''
  let blocks: readonly AnswerBlock[] = []
  let slowReads = 0

  return (text: string, isGrowing: boolean): readonly AnswerBlock[] => {
    const slow = isGrowing && slowReads > 1 ? blocks.findLast(({ kind }) => kind === 'text') : undefined
    const isOver = /\n[^\S\n]*\n/.test(text.slice(known.length))
    if (slow && !isOver && text.startsWith(known.slice(0, slow.start))) {
      return [...blocks.slice(0, blocks.indexOf(slow)), asPlainText(slow.start, text.slice(slow.start))]
    }
    const start = now()
    blocks = read(text)
    slowReads = now() - start > SLOW_MS ? slowReads + 1 : 0
    known = text
    return blocks
  }
}

const asPlainText = (start: number, source: string): AnswerBlock => ({
  kind: 'text',
  start,
  source,
  nodes: [{ type: 'paragraph', children: [{ type: 'text', value: source }] }],
  labels: [],
  targets: [],
  links: [],
  notesBefore: [],
})
