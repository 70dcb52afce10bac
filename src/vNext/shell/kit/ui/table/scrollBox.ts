/** The nearest box around an element that scrolls up and down; null for the page itself. */
export function scrollBoxOf(element: Element | null): Element | null {
  for (let parent = element; parent; parent = parent.parentElement) {
    const scrolls = parent.scrollHeight > parent.clientHeight + 1
    if (scrolls && /auto|scroll/.test(getComputedStyle(parent).overflowY)) return parent
  }
  return null
}
