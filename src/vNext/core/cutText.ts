/** The first `max` UTF-16 units, one less where the cut would halve a character such as an emoji. */
export function cutText(text: string, max: number): string {
  if (text.length <= max) return text
  const last = text.charCodeAt(max - 1)
  const endsInHalf = last >= 0xd800 && last < 0xdc00
  return text.slice(0, endsInHalf ? max - 1 : max)
}
