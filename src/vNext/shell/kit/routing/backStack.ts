import { makeWayBack } from './historyEntry'

/** Answers whether it handled the back action. */
export type BackHandler = () => boolean

/** Handlers of the open sheets, drawers and dialogs, the newest last. */
export const backHandlerStack: BackHandler[] = []

export function pushBackHandler(handler: BackHandler): () => void {
  makeWayBack()
  backHandlerStack.push(handler)
  let isPushed = true
  return () => {
    const index = isPushed ? backHandlerStack.lastIndexOf(handler) : -1
    isPushed = false
    if (index >= 0) backHandlerStack.splice(index, 1)
  }
}

/** Asks the newest handler alone: the Escape key closes one surface at a time. */
export function runBackHandler(): boolean {
  return backHandlerStack.at(-1)?.() ?? false
}

/** Asks them from the newest down; answers whether one of them handled the back action. */
export function closeSurface(): boolean {
  return [...backHandlerStack].reverse().some(handler => handler())
}
