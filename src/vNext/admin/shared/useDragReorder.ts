import { type MouseEvent, type PointerEvent, useCallback, useEffect, useMemo, useRef, useState } from 'react'
import { deviceStorage } from '../../core/storage/safe'
import { useLatest } from '../../shell/kit/data/useLatest'
import { applySubsetOrder, moveItem, parseStoredOrder } from './reorder'
import './reorder.css'

type Axis = 'x' | 'y'

export interface DragState {
  readonly id: string
  /** Names the group that the drag belongs to, such as the row of a table. */
  readonly scopeKey: string | undefined
  readonly axis: Axis
  readonly fromIndex: number
  /** From 0 to the number of visible items. */
  readonly targetIndex: number
  readonly visibleIds: readonly string[]
}

interface Options {
  /** How far a press must travel before it becomes a drag, in pixels. */
  readonly threshold?: number
  readonly axis?: Axis | 'auto'
}

interface Press {
  readonly id: string
  readonly scopeKey: string | undefined
  readonly x: number
  readonly y: number
}

const ITEM_ATTRIBUTE = 'data-drag-id'
const NO_SELECT = 'qc-drag-noselect'

/**
 * Lets a mouse or pen change the order of some items, and keeps the order on the device. Nothing moves while
 * one drags: a line marks where the item will land. Items that are not shown keep their places.
 */
export function useDragReorder<T>(
  items: readonly T[],
  idOf: (item: T) => string,
  storageKey: string,
  { threshold = 5, axis = 'auto' }: Options = {},
) {
  const ids = items.map(idOf)
  const [order, setOrder] = useState(() => parseStoredOrder(deviceStorage.get(storageKey), ids))
  const [dragging, setDragging] = useState<DragState | null>(null)

  const press = useRef<Press | null>(null)
  const drag = useRef<{ readonly boxes: readonly DOMRect[]; state: DragState } | null>(null)
  const swallowsClick = useRef(false)
  const latest = useLatest({ ids, order, threshold, axis, storageKey })

  const end = useCallback(() => {
    press.current = null
    drag.current = null
    document.documentElement.classList.remove(NO_SELECT)
    setDragging(null)
    // The click of this release comes before the next task.
    setTimeout(() => {
      swallowsClick.current = false
    })
  }, [])
  useEffect(() => () => document.documentElement.classList.remove(NO_SELECT), [])

  const begin = useCallback(
    (element: Element, { id, scopeKey }: Press) => {
      const shown = [...(element.parentElement?.children ?? [])].filter(child =>
        child.hasAttribute(ITEM_ATTRIBUTE),
      )
      const visibleIds = shown.map(child => child.getAttribute(ITEM_ATTRIBUTE) ?? '')
      const fromIndex = visibleIds.indexOf(id)
      if (shown.length < 2 || fromIndex < 0) {
        press.current = null
        return
      }
      const boxes = shown.map(child => child.getBoundingClientRect())
      const way = latest.current.axis === 'auto' ? longerAxis(boxes) : latest.current.axis
      const state: DragState = { id, scopeKey, axis: way, fromIndex, targetIndex: fromIndex, visibleIds }
      drag.current = { boxes, state }
      swallowsClick.current = true
      document.documentElement.classList.add(NO_SELECT)
      getSelection()?.removeAllRanges()
      setDragging(state)
    },
    [latest],
  )

  const drop = useCallback(
    ({ fromIndex, targetIndex, visibleIds }: DragState) => {
      if (targetIndex === fromIndex || targetIndex === fromIndex + 1) return
      const { ids, order, storageKey } = latest.current
      const next = applySubsetOrder(order ?? ids, visibleIds, moveItem(visibleIds, fromIndex, targetIndex))
      setOrder(next)
      deviceStorage.setJson(storageKey, next)
    },
    [latest],
  )

  // The same functions for ever: rows that are drawn once go on using them.
  const handlers = useMemo(
    () => ({
      onPointerMove(event: PointerEvent<HTMLElement>) {
        const from = press.current
        if (!from) return
        if (!drag.current) {
          const way = Math.hypot(event.clientX - from.x, event.clientY - from.y)
          if (way < latest.current.threshold) return
          begin(event.currentTarget, from)
        }
        if (!drag.current) return
        event.preventDefault()
        const { boxes, state } = drag.current
        const targetIndex = countBefore(boxes, state.axis, event)
        if (targetIndex === state.targetIndex) return
        drag.current.state = { ...state, targetIndex }
        setDragging(drag.current.state)
      },
      onPointerUp() {
        if (drag.current) drop(drag.current.state)
        end()
      },
      onPointerCancel() {
        swallowsClick.current = false
        end()
      },
      onClickCapture(event: MouseEvent) {
        if (!swallowsClick.current) return
        event.preventDefault()
        event.stopPropagation()
      },
    }),
    [latest, begin, drop, end],
  )

  const dragProps = useCallback(
    (id: string, scopeKey?: string) => ({
      [ITEM_ATTRIBUTE]: id,
      draggable: false,
      onPointerDown(event: PointerEvent<HTMLElement>) {
        if (event.button !== 0 || event.pointerType === 'touch' || isOnInnerControl(event)) return
        press.current = { id, scopeKey, x: event.clientX, y: event.clientY }
        // The item may be gone by the time the pointer is released.
        addEventListener('pointerup', end, { once: true })
        try {
          event.currentTarget.setPointerCapture(event.pointerId)
        } catch {
          // Without the capture a drag ends where the pointer leaves the item.
        }
      },
      ...handlers,
    }),
    [handlers, end],
  )

  const dropClass = useCallback(
    (id: string, scopeKey?: string): string =>
      dragging && dragging.scopeKey === scopeKey ? markOf(id, dragging) : '',
    [dragging],
  )

  const resetOrder = useCallback(() => {
    setOrder(null)
    deviceStorage.remove(storageKey)
  }, [storageKey])

  const orderedItems = useMemo(() => {
    if (!order) return items
    const places = new Map(order.map((id, index) => [id, index]))
    return items.toSorted((a, b) => (places.get(idOf(a)) ?? 0) - (places.get(idOf(b)) ?? 0))
  }, [items, order, idOf])

  return { orderedItems, dragProps, dropClass, dragging, resetOrder, hasCustomOrder: order !== null }
}

/** A column's grip, or a button in a heading: the capture of the pointer would take its click away. */
function isOnInnerControl({ target, currentTarget }: PointerEvent): boolean {
  const control =
    target instanceof Element ? target.closest('.qc-col-resizer, a, button, input, select') : null
  return control !== null && control !== currentTarget && currentTarget.contains(control)
}

function longerAxis(boxes: readonly DOMRect[]): Axis {
  const spread = (edges: readonly number[]) => Math.max(...edges) - Math.min(...edges)
  return spread(boxes.map(box => box.left)) >= spread(boxes.map(box => box.top)) ? 'x' : 'y'
}

const middleX = (box: DOMRect) => box.left + box.width / 2
const middleY = (box: DOMRect) => box.top + box.height / 2

/** How many items come before the pointer. A row of items may wrap: then line by line, as one reads. */
function countBefore(boxes: readonly DOMRect[], axis: Axis, { clientX, clientY }: PointerEvent): number {
  if (axis === 'y') return boxes.filter(box => middleY(box) < clientY).length
  const distance = (box: DOMRect) => Math.abs(middleY(box) - clientY)
  const nearest = boxes.reduce((best, box) => (distance(box) < distance(best) ? box : best))
  return boxes.filter(
    box => box.bottom <= nearest.top || (box.top < nearest.bottom && middleX(box) < clientX),
  ).length
}

function markOf(id: string, { axis, fromIndex, targetIndex, visibleIds, id: dragged }: DragState): string {
  if (id === dragged) return 'qc-drag-source'
  if (targetIndex === fromIndex || targetIndex === fromIndex + 1) return ''
  if (visibleIds[targetIndex] === id) return `qc-drop-${axis}-before`
  return targetIndex === visibleIds.length && visibleIds.at(-1) === id ? `qc-drop-${axis}-after` : ''
}
