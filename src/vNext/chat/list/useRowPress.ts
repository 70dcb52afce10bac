import { type MouseEvent, type PointerEvent, useEffect, useRef } from 'react'
import { LONG_PRESS_MS, movedBeyondSlop, type Point } from '../../shell/kit/device/longPress'

interface RowPress {
  readonly isLongPressOn: boolean
  readonly onTap: () => void
  readonly onLongPress: () => void
}

/** A tap does one thing, a press held in place another; the tap that ends a long press does nothing. */
export function useRowPress({ isLongPressOn, onTap, onLongPress }: RowPress) {
  const press = useRef<{ readonly start: Point; readonly timer: ReturnType<typeof setTimeout> }>(undefined)
  const hasFired = useRef(false)
  const cancel = () => {
    clearTimeout(press.current?.timer)
    press.current = undefined
  }
  useEffect(() => () => clearTimeout(press.current?.timer), [])

  return {
    onPointerDown: ({ clientX, clientY, button }: PointerEvent) => {
      cancel()
      hasFired.current = false
      if (!isLongPressOn || button > 0) return
      const timer = setTimeout(() => {
        press.current = undefined
        hasFired.current = true
        onLongPress()
        vibrate()
      }, LONG_PRESS_MS)
      press.current = { start: { x: clientX, y: clientY }, timer }
    },
    onPointerMove: ({ clientX, clientY }: PointerEvent) => {
      if (press.current && movedBeyondSlop(press.current.start, { x: clientX, y: clientY })) cancel()
    },
    onPointerUp: cancel,
    onPointerCancel: cancel,
    onPointerLeave: cancel,
    onContextMenu: (event: MouseEvent) => event.preventDefault(),
    onClick: () => {
      if (hasFired.current) hasFired.current = false
      else onTap()
    },
  }
}

function vibrate() {
  try {
    navigator.vibrate?.(15)
  } catch {
    // Some shells refuse; the selection shows all the same.
  }
}
