import { type MouseEvent, type PointerEvent, useEffect, useRef } from 'react'
import type { ChatItem } from '../../core/api/types'
import {
  LONG_PRESS_MS,
  movedBeyondSlop,
  type Point,
  swallowNextClick,
} from '../../shell/kit/device/longPress'
import { useMessageActions } from './messageActions'

const CONTROLS = 'a, button, input, textarea, summary, [role="button"]'

/** Whether the press is meant for the message itself: not for a control in it, nor for what that opened over the page. */
const isOnMessage = ({ target, currentTarget }: PointerEvent | MouseEvent): boolean =>
  target instanceof Element && currentTarget.contains(target) && target.closest(CONTROLS) === null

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

  const onPointerDown = (event: PointerEvent) => {
    const { pointerType, clientX, clientY } = event
    cancel()
    isTouch.current = pointerType !== 'mouse'
    if (isStreaming || !isTouch.current || !isOnMessage(event)) return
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
    if (!isStreaming && !isSelecting && isOnMessage(event)) toggleToolbar(item)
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
