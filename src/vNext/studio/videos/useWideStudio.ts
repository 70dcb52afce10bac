import { useSyncExternalStore } from 'react'

/** From here on the form stands beside the works; `videoStudio.css` says the same. */
const WIDE_STUDIO = '(min-width: 1180px)'

const query = () => window.matchMedia?.(WIDE_STUDIO)

function subscribe(onChange: () => void): () => void {
  const list = query()
  list?.addEventListener('change', onChange)
  return () => list?.removeEventListener('change', onChange)
}

export const useWideStudio = (): boolean => useSyncExternalStore(subscribe, () => query()?.matches ?? false)
