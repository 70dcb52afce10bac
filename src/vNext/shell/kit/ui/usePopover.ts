import { type RefObject, useEffect, useEffectEvent, useLayoutEffect } from 'react'
import { visibleArea } from '../device/visibleArea'
import { pushBackHandler, runBackHandler } from '../routing/backStack'
import { isComposing } from './composing'

const EDGE_PX = 8
const GAP_PX = 6
/** By then a page has filled the room that an on-screen keyboard leaves behind. */
const KEYBOARD_MS = 600

interface Popover {
  readonly open: boolean
  readonly onClose: () => void
  /** The control that opened it: presses on it are left to it. */
  readonly anchor: RefObject<HTMLElement | null>
  readonly popup: RefObject<HTMLElement | null>
}

/** Places a popup beside its control, inside the screen, and closes it when the user turns elsewhere. */
export function usePopover({ open, onClose, anchor, popup }: Popover): void {
  const close = useEffectEvent(onClose)

  useLayoutEffect(() => {
    const element = popup.current
    if (!open || !element || !anchor.current) return
    const leaveTopLayer = enterTopLayer(element)
    const settle = () => anchor.current && place(element, anchor.current)
    settle()
    element.style.animation = ''
    window.addEventListener('resize', settle)
    return () => {
      window.removeEventListener('resize', settle)
      leaveTopLayer?.()
    }
  }, [open, anchor, popup])

  useEffect(() => {
    if (!open) return
    const isInside = (event: Event) =>
      event.target instanceof Node &&
      (popup.current?.contains(event.target) || anchor.current?.contains(event.target))
    const onPress = (event: Event) => {
      if (!isInside(event)) close()
    }
    // Fixed to the screen, it would stay behind when its control moves away.
    const anchorTop = () => anchor.current?.getBoundingClientRect().top ?? 0
    let knownTop = anchorTop()
    const onScroll = () => {
      if (frame === 0 && Math.abs(anchorTop() - knownTop) > 2) close()
    }
    // The press that opened it has sent the keyboard away: the control goes down with the page, and takes it along.
    let frame = 0
    const followControl = (until: number) => {
      if (anchorTop() !== knownTop && popup.current && anchor.current) place(popup.current, anchor.current)
      knownTop = anchorTop()
      frame = performance.now() < until ? requestAnimationFrame(() => followControl(until)) : 0
    }
    const onKeyboard = () => {
      cancelAnimationFrame(frame)
      followControl(performance.now() + KEYBOARD_MS)
    }
    const onKeyDown = (event: KeyboardEvent) => {
      if (event.key !== 'Escape' || isComposing(event)) return
      event.preventDefault()
      event.stopImmediatePropagation()
      runBackHandler()
    }
    const removeBackHandler = pushBackHandler(() => {
      close()
      return true
    })
    document.addEventListener('pointerdown', onPress, true)
    document.addEventListener('scroll', onScroll, true)
    window.visualViewport?.addEventListener('resize', onKeyboard)
    window.addEventListener('keydown', onKeyDown)
    return () => {
      removeBackHandler()
      document.removeEventListener('pointerdown', onPress, true)
      document.removeEventListener('scroll', onScroll, true)
      window.visualViewport?.removeEventListener('resize', onKeyboard)
      cancelAnimationFrame(frame)
      window.removeEventListener('keydown', onKeyDown)
    }
  }, [open, anchor, popup])
}

/** Above everything, where no scrolling table, mask or rounded card can cut it. Older browsers leave it in place. */
function enterTopLayer(popup: HTMLElement): (() => void) | undefined {
  if (!popup.showPopover) return
  popup.popover = 'manual'
  popup.showPopover()
  return () => {
    if (popup.matches(':popover-open')) popup.hidePopover()
  }
}

function place(popup: HTMLElement, anchor: HTMLElement): void {
  const { style } = popup
  // Measured at rest: the entering animation would shift every figure. It plays once.
  style.animation = 'none'
  style.left = '0px'
  style.top = '0px'
  const own = popup.getBoundingClientRect()
  const target = anchor.getBoundingClientRect()
  const screen = anchor.closest('.qc-screen, .qc-dialog-layer')?.getBoundingClientRect()
  const left = Math.max(screen?.left ?? 0, 0) + EDGE_PX
  const right = Math.min(screen?.right ?? window.innerWidth, window.innerWidth) - EDGE_PX
  const visible = visibleArea()
  const visibleBottom = visible.top + visible.height
  const bottom = Math.min(screen?.bottom ?? visibleBottom, visibleBottom) - EDGE_PX

  const x = Math.max(left, Math.min(target.left, right - own.width))
  const below = target.bottom + GAP_PX
  const above = target.top - GAP_PX - own.height
  // A low window has room neither below nor above: seeing all of the popup matters more than its control.
  const beside = above >= EDGE_PX ? above : Math.max(EDGE_PX, bottom - own.height)
  const y = below + own.height <= bottom ? below : beside

  // A parent that moves or contains its layout is the origin of fixed boxes, so only differences count.
  style.left = `${x - own.left}px`
  style.top = `${y - own.top}px`
}
