import { useCallback, useState } from 'react'

/** Things are ready before the reader is there. */
const AHEAD_PX = 400

const canTell = () => typeof IntersectionObserver === 'function'

/** Runs whenever an element of a page comes close to what is in view. Answers the way to call it off. */
function whenNear(element: Element, run: () => void): () => void {
  const observer = new IntersectionObserver(entries => entries.at(-1)?.isIntersecting && run(), {
    root: element.closest('.qc-page-scroll'),
    rootMargin: `${AHEAD_PX}px`,
  })
  observer.observe(element)
  return () => observer.disconnect()
}

/** Whether an element has come close to the view yet. Pictures further down cost nothing until then. */
export function useComesNear() {
  const [isNear, setIsNear] = useState(() => !canTell())
  const ref = useCallback(
    (element: Element | null) => {
      if (element && !isNear) return whenNear(element, () => setIsNear(true))
    },
    [isNear],
  )
  return [ref, isNear] as const
}

/** For an element at the end of a list: runs `reach` as it comes near, anew with every new `reach`. */
export function useEndOfList(reach: () => void) {
  return useCallback(
    (element: Element | null) => {
      if (element && canTell()) return whenNear(element, reach)
    },
    [reach],
  )
}
