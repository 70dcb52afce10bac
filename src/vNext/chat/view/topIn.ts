/** Where an element begins in the content of a region that scrolls. */
export const topIn = (region: HTMLElement, element: Element): number =>
  element.getBoundingClientRect().top - region.getBoundingClientRect().top + region.scrollTop
