import { type RefObject, useLayoutEffect, useState } from 'react'
import { SHORT_AREA_PX, visibleArea } from '../../device/visibleArea'

const SHEET_MARGIN_PX = 8

/** Keeps a sheet inside what can be seen of its parent, above an on-screen keyboard; tells when that is little. */
export function useSheetFit(panel: RefObject<HTMLElement | null>, isShown: boolean): boolean {
  const [isShort, setIsShort] = useState(false)
  useLayoutEffect(() => {
    const element = panel.current
    if (!isShown || !element) return
    const viewport = window.visualViewport
    const publish = (name: string, pixels: number) =>
      element.style.setProperty(`--qc-sheet-${name}`, `${Math.max(0, pixels)}px`)

    const fit = () => {
      const { top, height } = visibleArea()
      const parent = element.offsetParent
      const box = parent && parent !== document.body ? parent.getBoundingClientRect() : null
      const parentTop = box?.top ?? 0
      const parentBottom = box?.bottom ?? window.innerHeight
      const visible = Math.max(0, Math.min(parentBottom, top + height) - Math.max(parentTop, top))
      setIsShort(visible < SHORT_AREA_PX)
      publish('visible-top', top - parentTop)
      publish('visible-height', visible - SHEET_MARGIN_PX)
      publish('keyboard-bottom', parentBottom - (top + height))
    }

    const fitAgain = () => {
      fit()
      // The keyboard takes the room of the very field that called it. Who zooms in wants to see something else.
      const field = document.activeElement
      if (viewport?.scale === 1 && field !== element && element.contains(field)) {
        field?.scrollIntoView({ block: 'nearest' })
      }
    }

    fit()
    const sizes = typeof ResizeObserver === 'function' ? new ResizeObserver(fit) : null
    if (element.parentElement) sizes?.observe(element.parentElement)
    window.addEventListener('resize', fit)
    viewport?.addEventListener('resize', fitAgain)
    viewport?.addEventListener('scroll', fit)
    return () => {
      sizes?.disconnect()
      window.removeEventListener('resize', fit)
      viewport?.removeEventListener('resize', fitAgain)
      viewport?.removeEventListener('scroll', fit)
    }
  }, [isShown, panel])

  return isShort
}
