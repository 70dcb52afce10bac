import { onBusyChange } from '../../core/flags/busy'

/** How long after a sign of change an element is followed frame by frame: longer than any surface takes to arrive. */
const FOLLOW_MS = 500
/** Some things move without a sign; frames stop in a window that is covered. */
const CHECK_MS = 600

const SIGNS = ['scroll', 'transitionrun', 'animationstart'] as const

/**
 * Calls `place` whenever an element may stand elsewhere than before, and in every frame while it moves. Text that
 * grows beside it, as an answer does, costs nothing.
 */
export function watchPlace(element: Element, bubble: Element | null, place: () => void): () => void {
  let frame = 0
  let movesUntil = 0

  const follow = () => {
    place()
    frame = performance.now() < movesUntil ? requestAnimationFrame(follow) : 0
  }
  const start = () => {
    movesUntil = performance.now() + FOLLOW_MS
    if (frame === 0) frame = requestAnimationFrame(follow)
  }
  const onSign = ({ target }: Event) => {
    if (target instanceof Node && target.contains(element)) start()
  }

  place()
  start()
  const sizes = typeof ResizeObserver === 'function' ? new ResizeObserver(start) : null
  // What grows above the element pushes it down, and makes a box around both higher.
  for (let box: Element | null = element; box; box = box.parentElement) sizes?.observe(box)
  if (bubble) sizes?.observe(bubble)
  for (const sign of SIGNS) window.addEventListener(sign, onSign, { capture: true, passive: true })
  window.addEventListener('resize', start)
  // The first letter sends the bubble away.
  window.addEventListener('input', place)
  const stopHearing = onBusyChange(start)
  const timer = setInterval(place, CHECK_MS)

  return () => {
    cancelAnimationFrame(frame)
    sizes?.disconnect()
    for (const sign of SIGNS) window.removeEventListener(sign, onSign, { capture: true })
    window.removeEventListener('resize', start)
    window.removeEventListener('input', place)
    stopHearing()
    clearInterval(timer)
  }
}
