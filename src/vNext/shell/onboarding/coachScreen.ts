import type { Box } from './placeCoachBubble'

// What the coach marks see of the page. Screens name their controls by class; see `coachSections.ts`.

export const OPEN_SHEET = '.qc-sheet:not(.is-closing)'

const OVERLAYS =
  '.qc-sheet-overlay:not(.is-closing), .qc-dialog-layer:not(.is-closing), .qc-vid-player, .qc-wbtour'

const isOnPage = (selector: string) => document.querySelector(selector) !== null

export const isOverlayOpen = () => isOnPage(OVERLAYS)
export const isModelPickerOpen = () => isOnPage(`${OPEN_SHEET} .qc-mp-tabs`)
export const isAnswerRunning = () => isOnPage('.qc-chat-top .qc-live')
export const isWelcomeTourShown = () => isOnPage('.qc-onboard')

/** The first match that is really drawn: frames keep parts that the screen has no room for. */
export function findDrawn(selector: string): HTMLElement | null {
  const matches = document.querySelectorAll<HTMLElement>(selector)
  return [...matches].find(element => element.checkVisibility?.() !== false) ?? null
}

/** Whether a box in the viewport would lie over the words of an answer. */
export function isOverAnswer({ left, top, width, height }: Box): boolean {
  const across = [left, left + width / 2, left + width]
  const points = [top, top + height / 2, top + height].flatMap(y => across.map(x => [x, y] as const))
  return points.some(([x, y]) =>
    document.elementsFromPoint?.(x, y).some(element => element.matches('.qc-msg.is-assistant .qc-bubble')),
  )
}

export function scrollPageToTop(): void {
  document.querySelector('.qc-page-scroll')?.scrollTo?.({ top: 0, behavior: 'smooth' })
}
