/** Three marks on a line of their own: how far they stand from the edge, and the language that they name. */
const FENCE = /^( *)``` ?([!-_a-~]*)(?: [^`\n]*)?$/gm

interface Fence {
  readonly start: number
  readonly end: number
  readonly indent: string
  readonly name: string
}

/**
 * Models put "```markdown" around a text with code blocks of its own. By the letter the first of those ends it, and
 * the last line makes code of the rest of the answer. One more mark holds it together.
 */
export function widenOuterFences(text: string, isGrowing: boolean): string {
  // Whoever writes longer marks knows how to hold a text together.
  if (!/^``` ?(?:markdown|md)\b/im.test(text) || /^(?:````|~~~)/m.test(text)) return text
  const fences = Array.from(
    text.matchAll(FENCE),
    ({ 0: line, 1: indent = '', 2: name = '', index }): Fence => ({
      start: index,
      end: index + line.length,
      indent,
      name,
    }),
  )
  const widened = new Set<number>()
  let outer: number | null = null
  let isWithin = false
  let hasBlocks = false
  /** A fence without a name begins a block if it looks so, and the next one does not. */
  const beginsBlock = (fence: Fence, next: Fence | undefined): boolean =>
    looksFirst(text, fence, hasBlocks) &&
    (next ? next.name === '' && !looksFirst(text, next, hasBlocks) : isGrowing)

  fences.forEach((fence, place) => {
    const { start, indent, name } = fence
    if (outer === null) {
      if (!indent && /^(?:markdown|md)\b/i.test(name)) outer = start
    } else if (isWithin) {
      isWithin = name !== ''
    } else if (indent || name || beginsBlock(fence, fences[place + 1])) {
      isWithin = true
      hasBlocks = true
    } else {
      if (hasBlocks) widened.add(outer).add(start)
      outer = null
      hasBlocks = false
    }
  })
  if (isGrowing && outer !== null && hasBlocks) widened.add(outer)
  return text.replace(/^```/gm, (marks, start) => (widened.has(start) ? `\`${marks}` : marks))
}

/** Below a blank line or a colon, and right above words. An example of a heading ends below one, too. */
function looksFirst(text: string, { start, end }: Fence, hasBlocks: boolean): boolean {
  const above = text.slice(text.lastIndexOf('\n', start - 2) + 1, start - 1)
  const isBelowBreak = /^\s*$|[:：]\**$/.test(above) || (hasBlocks && above.startsWith('#'))
  return isBelowBreak && /^\n[^\n]/.test(text.slice(end, end + 2))
}
