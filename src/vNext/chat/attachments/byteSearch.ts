/** Where an ASCII text stands in these bytes, from a place on; −1 without it. */
export function indexOfText(bytes: Uint8Array, text: string, from = 0): number {
  const first = text.charCodeAt(0)
  let at = bytes.indexOf(first, from)
  while (at >= 0 && !standsAt(bytes, text, at)) at = bytes.indexOf(first, at + 1)
  return at
}

/** Where it stands last before a place; −1 without it. */
export function lastIndexOfText(bytes: Uint8Array, text: string, before = bytes.length): number {
  const first = text.charCodeAt(0)
  // From a negative place the search would begin at the end again.
  const previous = (end: number) => (end > 0 ? bytes.lastIndexOf(first, end - 1) : -1)
  let at = previous(before)
  while (at >= 0 && !standsAt(bytes, text, at)) at = previous(at)
  return at
}

function standsAt(bytes: Uint8Array, text: string, at: number): boolean {
  for (let index = 0; index < text.length; index++) {
    if (bytes[at + index] !== text.charCodeAt(index)) return false
  }
  return true
}
