// What the coach marks see of the page. Screens name their controls by class; see `coachSections.ts`.

export const OPEN_SHEET = '.qc-sheet:not(.is-closing)'

const OVERLAYS =
  '.qc-sheet-overlay:not(.is-closing), .qc-dialog-layer:not(.is-closing), .qc-vid-player, .qc-wbtour'

const isOnPage = (selector: string) => document.querySelector(selector) !== null

export const isOverlayOpen = () => isOnPage(OVERLAYS)
export const isModelPickerOpen = () => isOnPage(`${OPEN_SHEET} .qc-mp-tabs`)
export const isWelcomeTourShown = () => isOnPage('.qc-onboard')

/** The first match that is really drawn: frames keep parts that the screen has no room for. */
export function findDrawn(selector: string): HTMLElement | null {
  const matches = document.querySelectorAll<HTMLElement>(selector)
  return [...matches].find(element => element.checkVisibility?.() !== false) ?? null
}

export function scrollPageToTop(): void {
  document.querySelector('.qc-page-scroll')?.scrollTo?.({ top: 0, behavior: 'smooth' })
}
