export type TextPart =
  | { readonly type: 'text'; readonly value: string }
  | { readonly type: 'link'; readonly value: string; readonly href: string }

// Ends at the first Chinese character or full-width sign: such texts are written without blanks.
const LINK_PATTERN = /https?:\/\/[^\s\u2000-\u206f\u3000-\u303f\u3400-\u4dbf\u4e00-\u9fff\uff00-\uffef]+/g
const LINK_TAIL_PUNCTUATION = /[)\]}>,.;:!?"'‘’“”…、。《》「」『』【】！（），：；？]+$/

/** The web addresses in a text, and what stands between them. */
export function splitLinks(text: string): TextPart[] {
  const parts: TextPart[] = []
  let end = 0
  for (const { 0: match, index } of text.matchAll(LINK_PATTERN)) {
    const href = trimLinkTail(match)
    if (index > end) parts.push({ type: 'text', value: text.slice(end, index) })
    parts.push({ type: 'link', value: href, href })
    end = index + href.length
  }
  if (end < text.length || parts.length === 0) parts.push({ type: 'text', value: text.slice(end) })
  return parts
}

/** Without the punctuation of the sentence around it; a bracket that the address opened itself stays. */
export function trimLinkTail(address: string): string {
  const tail = LINK_TAIL_PUNCTUATION.exec(address)?.[0]
  if (!tail) return address
  const rest = address.slice(0, -tail.length)
  const isOpen = rest.split('(').length > rest.split(')').length
  return tail.startsWith(')') && isOpen ? `${rest})` : rest
}
