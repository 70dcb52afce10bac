import { changeSteadily } from './steadyView'

/**
 * Parts of a long list that are to be drawn anew: what came into sight, what has left it, and what has other
 * rows than before.
 */
const waiting = {
  coming: new Map<object, () => void>(),
  leaving: new Map<object, () => void>(),
  renewed: new Map<object, () => void>(),
}
let frame = 0

/** Much may change at once, by a fast scroll or another filter: drawing one part a frame keeps each frame short. */
export function changeInTurn(part: object, kind: keyof typeof waiting, change: () => void): void {
  forgetChange(part)
  waiting[kind].set(part, change)
  if (frame === 0) frame = requestAnimationFrame(changeNext)
}

export function forgetChange(part: object): void {
  for (const changes of Object.values(waiting)) changes.delete(part)
}

function changeNext(): void {
  const { coming, leaving, renewed } = waiting
  // Of what came into sight the latest matters most; other rows appear from above.
  const next = [...coming].at(-1) ?? [...renewed][0]
  // What leaves goes together: it costs little, and all that stays longer makes each frame longer.
  const left = [...leaving.values()]
  leaving.clear()
  // Not as a transition: on a slow machine React would show those of several frames together.
  for (const putAway of left) putAway()
  if (next) {
    const [part, change] = next
    forgetChange(part)
    changeSteadily(part, change)
  }
  frame = coming.size + renewed.size > 0 ? requestAnimationFrame(changeNext) : 0
}
