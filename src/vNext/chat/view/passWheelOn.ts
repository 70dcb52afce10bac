/** What lies over the end of the messages without being part of them. */
const FLOATING = '.qc-chat-jumps, .qc-chat-toend, .qc-composer-above'
const LINE_PX = 36

/** The wheel goes on turning the messages when a button comes under the mouse. Answers the way to stop. */
export function passWheelOn(region: HTMLElement, onTurn: (event: WheelEvent) => void): () => void {
  const screen = region.closest<HTMLElement>('.qc-chat-screen')
  const turn = (event: WheelEvent) => {
    const { target, deltaY, deltaMode } = event
    if (!(target instanceof Element) || !target.closest(FLOATING)) return
    onTurn(event)
    region.scrollTop += deltaY * (deltaMode === WheelEvent.DOM_DELTA_LINE ? LINE_PX : 1)
  }
  screen?.addEventListener('wheel', turn, { passive: true })
  return () => screen?.removeEventListener('wheel', turn)
}
