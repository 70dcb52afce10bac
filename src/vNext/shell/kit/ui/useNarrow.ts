import { useSyncExternalStore } from 'react'

/** Up to this width tables become cards and every control is at least 40px high. */
export const NARROW_MAX_WIDTH = 720

const query = () => window.matchMedia?.(`(max-width: ${NARROW_MAX_WIDTH}px)`)

function subscribe(onChange: () => void): () => void {
  const list = query()
  list?.addEventListener('change', onChange)
  return () => list?.removeEventListener('change', onChange)
}

/** True where a table gives way to cards, so that only one of the two is built. */
export function useNarrow(): boolean {
  return useSyncExternalStore(subscribe, () => query()?.matches ?? false)
}
