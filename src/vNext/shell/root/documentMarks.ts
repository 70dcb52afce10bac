import { useEffect, useLayoutEffect } from 'react'
import { paintTheme, type ResolvedTheme, THEME_COLORS } from '../kit/theme/theme'

const FIRST_MOMENT_MS = 300
/** The page's own mark turns by then, and goes on without a gap: see index.html. */
const SLOW_START_MS = 1000
const PAGE_TURN_MS = 420

/** What stands in for the page waits for a moment: most starts and reloads are over by then. */
export function useFirstMoment(): void {
  useLayoutEffect(() => {
    if (performance.now() > SLOW_START_MS) return
    const { classList } = document.documentElement
    classList.add('is-first-moment')
    const end = () => classList.remove('is-first-moment')
    const timer = setTimeout(end, FIRST_MOMENT_MS)
    return () => {
      clearTimeout(timer)
      end()
    }
  }, [])
}

/** The document and the browser's bars wear the theme. */
export function useDocumentTheme(resolved: ResolvedTheme): void {
  useEffect(() => {
    const color = THEME_COLORS[resolved]
    paintTheme(resolved)
    for (const meta of document.querySelectorAll('meta[name="theme-color"]'))
      meta.setAttribute('content', color)
  }, [resolved])

  useEffect(() => {
    const frame = requestAnimationFrame(() => {
      document.documentElement.dataset.booted = '1'
    })
    return () => {
      cancelAnimationFrame(frame)
      delete document.documentElement.dataset.theme
      delete document.documentElement.dataset.palette
    }
  }, [])
}

/** The direction of a page turn is styled until the turn is over. */
export function useNavigationDirection(path: string): void {
  // biome-ignore lint/correctness/useExhaustiveDependencies: each new path starts the wait again
  useEffect(() => {
    const root = document.documentElement
    if (!root.dataset.navDir) return
    const timer = setTimeout(() => delete root.dataset.navDir, PAGE_TURN_MS)
    return () => clearTimeout(timer)
  }, [path])
}
