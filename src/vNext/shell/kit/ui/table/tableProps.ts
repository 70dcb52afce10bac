import type { ReactNode, Ref } from 'react'
import type { Column, ElementProps, RowAction, RowGroup } from './columns'

/** Widths that the user chose, or an order of columns: what stands in the headings for it. */
export interface TableLayout<Row> {
  readonly tableRef?: Ref<HTMLTableElement>
  /** In pixels, by the column's id; without it the columns find their own widths. */
  readonly widths?: Readonly<Record<string, number>> | null
  /** Of the whole table, with the widths of its columns. */
  readonly width?: number | null
  /** Goes onto the heading's cell, with what stands behind its word. */
  readonly headProps?: (column: Column<Row>) => ElementProps
  readonly headEnd?: (column: Column<Row>) => ReactNode
}

export interface DataTableProps<Row> {
  /** What the rows are, for assistive technology. */
  readonly label: string
  readonly rows: readonly Row[]
  /** The same rows, or some of them, under headings. Like `rows`, new only when something changed. */
  readonly groups?: readonly RowGroup<Row>[] | undefined
  readonly idOf: (row: Row) => string
  /** The same list at every drawing (a constant, or `useMemo`): else every row is drawn again. */
  readonly columns: readonly Column<Row>[]
  /** What cards show, where that is not what the table shows, or in another order. */
  readonly cardColumns?: readonly Column<Row>[]
  readonly actions?: (row: Row) => readonly RowAction[]
  /** What is unfolded under a row, over the whole width; nothing for most. */
  readonly below?: (row: Row) => ReactNode
  /** Up to 720px a row becomes a card, or an entry of two lines in the list that it stands in. */
  readonly phone?: 'cards' | 'fold'
  /** Headings stay in sight, the table scrolls in itself. */
  readonly sticky?: boolean
  /** Rows keep coming in at the top: the others stay as they are, with their pictures and under the pointer. */
  readonly live?: boolean
  /** Other rows are on their way: these fade if they take their time. */
  readonly isAwaiting?: boolean
  /** Which list it is, such as its filters: another one is shown from its top. */
  readonly listKey?: unknown
  readonly className?: string
  /** In pixels, about: for rows that are much higher than a line. */
  readonly rowHeight?: number
  readonly layout?: TableLayout<Row>
}
