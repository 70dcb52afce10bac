import { type PointerEvent, startTransition, useLayoutEffect, useRef, useState } from 'react'
import { recordOf } from '../../core/isRecord'
import { deviceStorage } from '../../core/storage/safe'

export interface ResizableColumn {
  readonly id: string
  readonly label: string
  /** In pixels. */
  readonly min: number
}

type Widths = Readonly<Record<string, number>>

const UNKNOWN_WIDTH = 100
const LEAST_WIDTH = 48

/** The widths of an earlier visit; none when any column has none, for a table laid out half by hand looks broken. */
export function restoreColumnWidths(columns: readonly ResizableColumn[], storageKey: string): Widths | null {
  const stored = recordOf(deviceStorage.getJson(storageKey))
  const entries = columns.map(({ id, min }): [string, number] => {
    const width = stored[id]
    return [id, typeof width === 'number' ? Math.max(min, Math.round(width)) : Number.NaN]
  })
  return entries.every(([, width]) => Number.isFinite(width)) ? Object.fromEntries(entries) : null
}

/** Columns find their own widths until the user drags an edge; from then on all of them are fixed. */
export function useResizableColumns(columns: readonly ResizableColumn[], storageKey: string) {
  const tableRef = useRef<HTMLTableElement>(null)
  const [colWidths, setColWidths] = useState(() => restoreColumnWidths(columns, storageKey))
  // What a drag has changed so far: the state follows at its end.
  const drag = useRef<{ id: string; startX: number; startW: number; widths: Widths } | null>(null)

  const measure = (table: HTMLTableElement): Widths => {
    const cells = table.tHead?.rows[0]?.cells
    const widthAt = (index: number) => cells?.[index]?.getBoundingClientRect().width ?? UNKNOWN_WIDTH
    return Object.fromEntries(
      columns.map(({ id, min }, index) => [id, Math.max(min, Math.round(widthAt(index)))]),
    )
  }

  /** Straight onto the table: drawing its page anew for each step would make the edge lag behind the pointer. */
  const show = (widths: Widths) => {
    const table = tableRef.current
    const cols = table?.querySelectorAll<HTMLElement>(':scope > colgroup > col')
    if (!table || !cols?.length) return
    table.style.width = `${sumOf(columns, widths)}px`
    for (const [index, { id }] of columns.slice(0, -1).entries()) {
      cols[index]?.style.setProperty('width', `${widths[id]}px`)
    }
  }

  // The first steps of a drag may come before the columns have their fixed widths.
  useLayoutEffect(() => {
    if (drag.current) show(drag.current.widths)
  })

  const finish = () => {
    if (!drag.current) return
    setColWidths(drag.current.widths)
    deviceStorage.setJson(storageKey, drag.current.widths)
    drag.current = null
  }

  const resizerProps = (column: Pick<ResizableColumn, 'id' | 'label'>) => ({
    className: 'qc-col-resizer',
    role: 'separator',
    'aria-orientation': 'vertical' as const,
    'aria-label': `调整「${column.label}」列宽`,
    title: '拖动调整列宽 · 双击恢复默认',
    onPointerDown(event: PointerEvent<HTMLElement>) {
      event.preventDefault()
      const table = tableRef.current
      if (event.button !== 0 || !table || table.getBoundingClientRect().width === 0) return
      const widths = colWidths ?? measure(table)
      // The columns get their fixed widths before the first step of the drag, or soon after.
      if (!colWidths) startTransition(() => setColWidths(widths))
      drag.current = {
        id: column.id,
        startX: event.clientX,
        startW: widths[column.id] ?? UNKNOWN_WIDTH,
        widths,
      }
      try {
        event.currentTarget.setPointerCapture(event.pointerId)
      } catch {
        // Without the capture the drag ends where the pointer leaves the grip.
      }
    },
    onPointerMove(event: PointerEvent) {
      if (!drag.current) return
      const { id, startX, startW, widths } = drag.current
      const min = columns.find(column => column.id === id)?.min ?? LEAST_WIDTH
      const width = Math.max(min, Math.round(startW + event.clientX - startX))
      if (width === widths[id]) return
      drag.current.widths = { ...widths, [id]: width }
      show(drag.current.widths)
    },
    onPointerUp: finish,
    onPointerCancel: finish,
    onDoubleClick() {
      drag.current = null
      setColWidths(null)
      deviceStorage.remove(storageKey)
    },
  })

  return { colWidths, tableRef, tableWidth: colWidths && sumOf(columns, colWidths), resizerProps }
}

const sumOf = (columns: readonly ResizableColumn[], widths: Widths): number =>
  columns.reduce((sum, { id }) => sum + (widths[id] ?? 0), 0)
