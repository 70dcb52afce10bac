const MAX_LENGTH = 160
/** How much of what both texts share stands before the difference. */
const LEAD = 20

/** A long text from where it begins to differ from the other one. */
export function excerptAround(text: string, other: string): string {
  if (text.length <= MAX_LENGTH) return text
  let shared = 0
  while (shared < text.length && text[shared] === other[shared]) shared += 1
  const start = Math.max(0, shared - LEAD)
  const end = start + MAX_LENGTH
  return `${start > 0 ? '…' : ''}${text.slice(start, end)}${end < text.length ? '…' : ''}`
}
