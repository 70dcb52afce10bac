import { type RefObject, useEffect } from 'react'

const USES = ['pointerdown', 'keydown', 'input'] as const
const HELD_TOP = '--qc-sheet-held-top'
/** Stays free below a sheet that grows while it is in use. */
const MARGIN_PX = 48

/**
 * A sheet in the middle of the screen keeps its upper edge once it is in use: what unfolds, fails or is found below
 * a control does not move that control away. Only for want of room below does it rise.
 */
export function useHeldTop(panel: RefObject<HTMLElement | null>, isShown: boolean): void {
  useEffect(() => {
    const element = panel.current
    if (!isShown || !element || typeof ResizeObserver !== 'function') return
    let top: number | null = null
    const margins = () => {
      const { marginTop, marginBottom } = getComputedStyle(element)
      return { above: Number.parseFloat(marginTop), below: Number.parseFloat(marginBottom) }
    }
    const hold = () => {
      top ??= margins().above
    }
    const keep = () => {
      if (top === null) return
      const { above, below } = margins()
      top = Math.max(0, Math.min(top, above + below - MARGIN_PX))
      element.style.setProperty(HELD_TOP, `${top}px`)
    }
    // Another window, or a keyboard on it: there the middle is elsewhere.
    const release = () => {
      top = null
      element.style.removeProperty(HELD_TOP)
    }

    const size = new ResizeObserver(keep)
    size.observe(element)
    for (const use of USES) element.addEventListener(use, hold)
    window.addEventListener('resize', release)
    window.visualViewport?.addEventListener('resize', release)
    return () => {
      size.disconnect()
      for (const use of USES) element.removeEventListener(use, hold)
      window.removeEventListener('resize', release)
      window.visualViewport?.removeEventListener('resize', release)
    }
  }, [isShown, panel])
}
