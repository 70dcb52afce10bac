import type { HTMLAttributes, ReactNode } from 'react'

/** Where a cell stands when its row becomes a card, or an entry of two lines, on a phone. */
export type CellPlace =
  /** The first line. */
  | 'title'
  /** Small, under the title. */
  | 'sub'
  /** At the end of the first line: chips, an amount. */
  | 'state'
  /** A line of its own, without a name. */
  | 'line'
  /** A value beside its name. */
  | 'fact'
  | 'none'

export interface Column<Row> {
  readonly id: string
  /** A text key; also names the value in a card. */
  readonly label: string
  /** Nothing (null, undefined, an empty text) shows as a dash, and is left out of a card. */
  readonly cell: (row: Row) => ReactNode
  /** Figures end together at the right. */
  readonly numeric?: boolean
  /** Long text takes several lines. */
  readonly wrap?: boolean
  /** Explains the heading; a text key. */
  readonly hint?: string
  readonly place?: CellPlace
  /** Where a card says it in other words, such as with a unit. */
  readonly inCard?: (row: Row) => ReactNode
  /** What a cell says where a component writes it: for the browser's search, while the row is not drawn. */
  readonly words?: (row: Row) => string
}

/** The place of a row's actions among the columns; without it they stand at the end. */
export const ACTIONS_COLUMN: Column<unknown> = {
  id: 'actions',
  label: '操作',
  cell: () => null,
  place: 'none',
}

/** Rows that belong together, under a line that names them. */
export interface RowGroup<Row> {
  readonly id: string
  readonly head: ReactNode
  readonly rows: readonly Row[]
  /** What the browser's own search finds of the heading while it is out of sight, such as what is folded under it. */
  readonly words?: string
}

/** What can be done with a row: a quiet word in the table, a button in the card. */
export interface RowAction {
  /** Shown as it is. */
  readonly label: string
  /** For an action whose label changes: its button stays the same one, and keeps the focus. */
  readonly id?: string
  readonly onSelect?: () => void
  /** Leads elsewhere instead. */
  readonly href?: string
  /** Says something instead of doing it; left out of cards. */
  readonly isNote?: true
  readonly danger?: boolean
  readonly disabled?: boolean
  readonly busy?: boolean
  /** Why it cannot be done, or what it does. */
  readonly title?: string | undefined
  /** What a screen reader says in place of the label. */
  readonly name?: string
  /** Further properties of its element, the same functions at every drawing. */
  readonly props?: ElementProps | undefined
}

/** Properties for an element that is drawn elsewhere. */
export type ElementProps = HTMLAttributes<HTMLElement> & { readonly [data: `data-${string}`]: string }

export const isNothing = (content: ReactNode): boolean =>
  content === null || content === undefined || content === '' || content === false
