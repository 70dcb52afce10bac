const TEXT_FIELDS = 'textarea, input:not([type="checkbox"], [type="radio"])'
const RELEASED_BY = ['selectionchange', 'focusin'] as const

/** Parts of a list that were to be put away while they were in use. */
const held = new Map<Element, () => void>()

/** What has the focus, is selected to be copied, or has a field with words not saved yet. */
export function isInUse(element: Element): boolean {
  const selection = getSelection()
  const isSelected = selection?.isCollapsed === false && selection.getRangeAt(0).intersectsNode(element)
  return isSelected || element.contains(document.activeElement) || element.querySelector(TEXT_FIELDS) !== null
}

/** Calls once the part is no longer in use, unless `stopWaiting` comes first. */
export function whenFree(element: Element, putAway: () => void): void {
  if (held.size === 0) for (const type of RELEASED_BY) document.addEventListener(type, release)
  held.set(element, putAway)
}

export function stopWaiting(element: Element): void {
  if (!held.delete(element) || held.size > 0) return
  for (const type of RELEASED_BY) document.removeEventListener(type, release)
}

function release(): void {
  for (const [element, putAway] of held) {
    if (isInUse(element)) continue
    stopWaiting(element)
    putAway()
  }
}
