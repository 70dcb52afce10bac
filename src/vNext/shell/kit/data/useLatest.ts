import { useInsertionEffect, useRef } from 'react'

/** The value of the last render, for callbacks and timers that outlive the render they were made in. */
export function useLatest<T>(value: T): { readonly current: T } {
  const latest = useRef(value)
  // Before every other effect, so that none of them reads the value of an earlier render.
  useInsertionEffect(() => {
    latest.current = value
  })
  return latest
}
