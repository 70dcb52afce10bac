import { type MouseEvent, type PointerEvent, useEffect, useRef } from 'react'
import type { ChatItem } from '../../core/api/types'
import { LONG_PRESS_MS, movedBeyondSlop, type Point, swallowNextClick } from '../../shell/device/longPress'
import { useMessageActions } from './messageActions'

const CONTROLS = 'a, button, input, textarea'

const isOn = (target: EventTarget, selector: string): boolean =>
  target instanceof Element && target.closest(selector) !== null

/** A tap on a message shows its tools, a long press of a finger its menu. */
export function useBubblePress(item: ChatItem) {
  const { toggleToolbar, openActions } = useMessageActions()
  const press = useRef<{ readonly start: Point; readonly timer: ReturnType<typeof setTimeout> }>(undefined)
  const isTouch = useRef(false)
  const isStreaming = item.status === 'streaming'

  const cancel = () => {
    clearTimeout(press.current?.timer)
    press.current = undefined
  }
  useEffect(() => () => clearTimeout(press.current?.timer), [])

  const onPointerDown = ({ pointerType, clientX, clientY, target }: PointerEvent) => {
    cancel()
    isTouch.current = pointerType !== 'mouse'
    if (isStreaming || !isTouch.current || isOn(target, CONTROLS)) return
    const timer = setTimeout(() => {
      swallowNextClick()
      navigator.vibrate?.(15)
      openActions(item)
    }, LONG_PRESS_MS)
    press.current = { start: { x: clientX, y: clientY }, timer }
  }

  const onPointerMove = ({ clientX, clientY }: PointerEvent) => {
    if (press.current && movedBeyondSlop(press.current.start, { x: clientX, y: clientY })) cancel()
  }

  const onContextMenu = (event: MouseEvent) => {
    if (isTouch.current) event.preventDefault()
  }

  const onClick = (event: MouseEvent) => {
    const isSelecting = window.getSelection()?.isCollapsed === false
    if (!isStreaming && !isSelecting && !isOn(event.target, CONTROLS)) toggleToolbar(item)
  }

  return {
    onPointerDown,
    onPointerMove,
    onPointerUp: cancel,
    onPointerCancel: cancel,
    onPointerLeave: cancel,
    onContextMenu,
    onClick,
  }
}
