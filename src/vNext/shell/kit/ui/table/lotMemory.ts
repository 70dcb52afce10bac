import type { Nearness } from './useNearView'

/** So long a stretch stays open after the last of its rows has left the view: one may scroll back. */
const PATIENCE_MS = 1000

/** How high the lots of a stretch were when they were last drawn. */
export interface LotMemory {
  readonly heightOf: (index: number) => number | null
  /** Answers the way to take it back, for a lot that changes again or that the list has no more. */
  readonly remember: (index: number, near: Nearness) => () => void
  readonly close: () => void
}

/** `onForsaken` hears when no lot has been near the view for a while. */
export function createLotMemory(onForsaken: () => void): LotMemory {
  const heights = new Map<number, number | null>()
  const drawn = new Set<number>()
  let timer: ReturnType<typeof setTimeout> | undefined
  return {
    heightOf: index => heights.get(index) ?? null,
    remember(index, near) {
      clearTimeout(timer)
      if (near.isNear) drawn.add(index)
      else heights.set(index, near.height)
      if (drawn.size === 0) timer = setTimeout(onForsaken, PATIENCE_MS)
      return () => void drawn.delete(index)
    },
    close: () => clearTimeout(timer),
  }
}
