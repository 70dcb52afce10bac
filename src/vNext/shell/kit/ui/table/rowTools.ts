import { useMemo, useRef } from 'react'
import type { Column, RowAction } from './columns'
import type { DataTableProps } from './tableProps'

export interface RowTools<Row> {
  readonly actionsOf: (row: Row) => readonly RowAction[]
  readonly select: (row: Row, index: number) => void
}

/** The same functions at every drawing, over the actions of the latest one. */
export function useRowTools<Row>(actions: DataTableProps<Row>['actions']): RowTools<Row> {
  // Rows ask for their actions while they are drawn: an effect would tell them too late.
  const latest = useRef(actions)
  latest.current = actions
  return useMemo(
    () => ({
      actionsOf: row => latest.current?.(row) ?? [],
      select: (row, index) => latest.current?.(row)[index]?.onSelect?.(),
    }),
    [],
  )
}

/** What the actions of a row look like: the row is drawn again when this changes, not with every new closure. */
export const lookOf = <Row>({ actionsOf }: RowTools<Row>, row: Row): string => JSON.stringify(actionsOf(row))

/** What a row is drawn from, in a table or as a card. */
export interface RowProps<Row> {
  readonly id: string
  readonly row: Row
  readonly columns: readonly Column<Row>[]
  readonly tools: RowTools<Row>
  readonly look: string
}
