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

/** The words of an answer, what is said of them, and what can be done with them. */
const ANSWER_PARTS = '.qc-msg.is-assistant :is(.qc-bubble, .qc-msg-meta, .qc-msg-tools)'

/** Whether a box in the viewport would lie over an answer. */
export function isOverAnswer({ left, top, width, height }: Box): boolean {
  const across = [left, left + width / 2, left + width]
  const points = [top, top + height / 2, top + height].flatMap(y => across.map(x => [x, y] as const))
  return points.some(([x, y]) =>
    document.elementsFromPoint?.(x, y).some(element => element.matches(ANSWER_PARTS)),
  )
}

/** Whether the middle of a control can be seen: on the screen, and not below a button that stays in reach. */
export function isInSight(control: Element): boolean {
  const { left, top, width, height } = control.getBoundingClientRect()
  const middle = top + height / 2
  if (middle <= 0 || middle >= window.innerHeight) return false
  const bar = document.elementFromPoint?.(left + width / 2, middle)?.closest('.qc-studio-go')
  return !bar || bar.contains(control)
}

export function scrollPageToTop(): void {
  document.querySelector('.qc-page-scroll')?.scrollTo?.({ top: 0, behavior: 'smooth' })
}
