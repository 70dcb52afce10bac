import { topIn } from './topIn'

/** What is read is looked for in such steps, from the view's upper edge down. */
const STEP_PX = 24

/** The uppermost part of a message that begins within the view; else the one that fills it. */
function readPart(region: HTMLElement): Element | undefined {
  const { top, bottom, left, width } = region.getBoundingClientRect()
  let found: Element | undefined
  for (let y = top + 1; y < bottom; y += STEP_PX) {
    const parts = document.elementsFromPoint(left + width / 2, y)
    const part = parts.find(({ parentElement }) => parentElement?.closest('[data-mid]'))
    if (part && part.getBoundingClientRect().top >= top) return part
    found ??= part
  }
  return found
}

interface ReadingPlace {
  /** After each scroll, and whenever the messages have been put right. */
  note(): void
  /** What a press opens may push the rest away. */
  forget(): void
  /** How far that which is read has moved since then. */
  shift(): number
}

const HELD_BY_BROWSER: ReadingPlace = { note() {}, forget() {}, shift: () => 0 }

/** Safari does not hold the text in place while something above it grows, such as a picture that comes late. */
export function createReadingPlace(region: HTMLElement): ReadingPlace {
  if (CSS.supports?.('overflow-anchor', 'auto') !== false) return HELD_BY_BROWSER
  let read: { readonly part: Element; readonly top: number } | null = null
  return {
    note() {
      const part = readPart(region)
      read = part ? { part, top: topIn(region, part) } : null
    },
    forget() {
      read = null
    },
    shift: () => (read && region.contains(read.part) ? Math.round(topIn(region, read.part) - read.top) : 0),
  }
}
