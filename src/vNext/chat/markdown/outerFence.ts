const FENCE = /^```([\w+#-]*) *$/gm

/**
 * Models put "```markdown" around a text with code blocks of its own. By the letter the first of those ends it, and
 * the last line makes code of the rest of the answer. One more mark holds it together.
 */
export function widenOuterFences(text: string, isGrowing: boolean): string {
  // Whoever writes longer marks knows how to hold a text together.
  if (!/^```(?:markdown|md) *$/im.test(text) || /^(?:````|~~~)/m.test(text)) return text
  const unwritten = isGrowing ? '' : undefined
  const fences = [...text.matchAll(FENCE)]
  const widened = new Set<number>()
  let outer: number | null = null
  let isWithin = false
  let hasBlocks = false
  fences.forEach(({ 0: mark, 1: name = '', index }, place) => {
    if (outer === null) {
      if (/^(?:markdown|md)$/i.test(name)) outer = index
    } else if (isWithin) {
      isWithin = name !== ''
    } else if (name || beginsBlock(text, index, mark.length, fences[place + 1]?.[1] ?? unwritten)) {
      isWithin = true
      hasBlocks = true
    } else {
      if (hasBlocks) widened.add(outer).add(index)
      outer = null
      hasBlocks = false
    }
  })
  if (isGrowing && outer !== null && hasBlocks) widened.add(outer)
  return text.replace(FENCE, (mark, _, index) => (widened.has(index) ? `\`${mark}` : mark))
}

/** Whether a fence without a name begins a block: below a blank line, a heading or a colon, and right above words. */
const beginsBlock = (text: string, index: number, length: number, next: string | undefined): boolean =>
  next === '' &&
  /(?:^|\n)(?:#.*|.*[:：]\**|)\n$/.test(text.slice(Math.max(0, index - 100), index)) &&
  /^\n[^\n]/.test(text.slice(index + length, index + length + 2))
