import { useCallback, useRef, useState } from 'react'

export const WIDE_SHELL_MIN_WIDTH = 600
export const WIDE_SHELL_MIN_HEIGHT = 480

const hasRoomForPane = ({ clientWidth, clientHeight }: HTMLElement): boolean =>
  clientWidth >= WIDE_SHELL_MIN_WIDTH && clientHeight >= WIDE_SHELL_MIN_HEIGHT

/** Whether the chat has room for the conversations beside it; the ref goes onto its outermost element. */
export function useWideShell(): {
  readonly shellRef: (shell: HTMLElement | null) => void
  readonly wide: boolean
} {
  // A guess until the shell has been measured: a wrong one builds the whole chat twice.
  const [wide, setWide] = useState(() => hasRoomForPane(document.documentElement))
  const observer = useRef<ResizeObserver>(undefined)
  const shellRef = useCallback((shell: HTMLElement | null) => {
    observer.current?.disconnect()
    observer.current = undefined
    if (!shell || typeof ResizeObserver === 'undefined') return setWide(false)
    const measure = () => setWide(hasRoomForPane(shell))
    measure()
    observer.current = new ResizeObserver(measure)
    observer.current.observe(shell)
  }, [])
  return { shellRef, wide }
}
