import { useEffect, useState } from 'react'

export const WIDE_LAYOUT_QUERY = '(min-width: 1024px)'
export const WIDE_LAYOUT_DEBOUNCE_MS = 250

const isWideNow = () => globalThis.matchMedia?.(WIDE_LAYOUT_QUERY).matches ?? false

/** Whether the window has room for the console; settles a moment after the last change of its width. */
export function useWideLayout(): boolean {
  const [isWide, setIsWide] = useState(isWideNow)
  useEffect(() => {
    const query = globalThis.matchMedia?.(WIDE_LAYOUT_QUERY)
    if (!query) return
    let timer: ReturnType<typeof setTimeout> | undefined
    const settle = () => {
      clearTimeout(timer)
      timer = setTimeout(() => setIsWide(query.matches), WIDE_LAYOUT_DEBOUNCE_MS)
    }
    query.addEventListener('change', settle)
    return () => {
      clearTimeout(timer)
      query.removeEventListener('change', settle)
    }
  }, [])
  return isWide
}
