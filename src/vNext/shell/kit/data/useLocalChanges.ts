import { useCallback, useState } from 'react'
import { useLatest } from './useLatest'

/** Loaded data with what the page has changed in them since. The next answer of the backend takes their place. */
export function useLocalChanges<T>(
  loaded: T | undefined,
): readonly [data: T | undefined, change: (next: (data: T) => T) => void] {
  const [changed, setChanged] = useState<{ readonly over: T; readonly data: T } | null>(null)
  const latest = useLatest(loaded)
  const change = useCallback(
    (next: (data: T) => T) => {
      const over = latest.current
      if (over === undefined) return
      setChanged(now => ({ over, data: next(now?.over === over ? now.data : over) }))
    },
    [latest],
  )
  return [changed && changed.over === loaded ? changed.data : loaded, change]
}
