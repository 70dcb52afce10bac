import { memo, type ReactNode, type Ref, useDeferredValue, useImperativeHandle, useMemo, useRef } from 'react'
import { useI18n } from '../../../core/i18n/LanguageProvider'
import { useLatest } from '../../data/useLatest'
import { classes } from '../classes'
import { ScrollArea } from '../ScrollArea'
import { TermHint } from '../TermHint'
import { useNarrow } from '../useNarrow'
import { type Column, isNothing, type RowAction } from './columns'
import { RecordCard } from './RecordCard'
import { RowActions } from './RowActions'
import { FIRST_LOTS, LOT_SIZE, RowLot } from './RowLot'
import { useSteadyColumns } from './useSteadyColumns'

const ROW_HEIGHT = 45
const CARD_HEIGHT = 190

/** Widths that the user chose, or an order of columns: what stands in the headings for it. */
export interface TableLayout<Row> {
  readonly tableRef?: Ref<HTMLTableElement>
  /** In pixels, by the column's id; without it the columns find their own widths. */
  readonly widths?: Readonly<Record<string, number>> | null
  /** Goes onto the heading's cell, with what stands behind its word. */
  readonly headProps?: (column: Column<Row>) => Readonly<Record<string, unknown>>
  readonly headEnd?: (column: Column<Row>) => ReactNode
}

export interface DataTableProps<Row> {
  /** What the rows are, for assistive technology. */
  readonly label: string
  readonly rows: readonly Row[]
  readonly idOf: (row: Row) => string
  /** The same list at every drawing (a constant, or `useMemo`): else every row is drawn again. */
  readonly columns: readonly Column<Row>[]
  readonly actions?: (row: Row) => readonly RowAction[]
  /** Up to 720px a row becomes a card, or an entry of two lines in the list that it stands in. */
  readonly phone?: 'cards' | 'fold'
  /** Headings stay in sight, the table scrolls in itself. */
  readonly sticky?: boolean
  readonly className?: string
  readonly layout?: TableLayout<Row>
}

interface RowTools<Row> {
  readonly actionsOf: (row: Row) => readonly RowAction[]
  readonly select: (row: Row, index: number) => void
}

/** Rows of records: a table where there is room, on phones the same values and actions as cards. */
export function DataTable<Row>(props: DataTableProps<Row>) {
  const { label, idOf, columns, phone = 'cards' } = props
  const isNarrow = useNarrow()
  // A new filter may change every row in sight; typing it goes first.
  const rows = useDeferredValue(props.rows)
  const tools = useRowTools(props.actions)
  const lots = Array.from({ length: Math.ceil(rows.length / LOT_SIZE) }, (_, index) => ({
    index,
    lot: rows.slice(index * LOT_SIZE, (index + 1) * LOT_SIZE),
  }))

  if (isNarrow && phone === 'cards') {
    return (
      <section className="qc-admin-cards" aria-label={label}>
        {lots.map(({ index, lot }) => (
          <RowLot
            key={index}
            index={index}
            rowCount={lot.length}
            guessedRowHeight={CARD_HEIGHT}
            draw={() =>
              lot.map(row => (
                <CardRow
                  key={idOf(row)}
                  row={row}
                  columns={columns}
                  tools={tools}
                  look={lookOf(tools, row)}
                />
              ))
            }
          />
        ))}
      </section>
    )
  }
  return <WideTable {...props} rows={rows} lots={lots} tools={tools} isFolded={isNarrow} />
}

interface WideTableProps<Row> extends DataTableProps<Row> {
  readonly lots: readonly { readonly index: number; readonly lot: readonly Row[] }[]
  readonly tools: RowTools<Row>
  readonly isFolded: boolean
}

function WideTable<Row>({
  label,
  rows,
  lots,
  idOf,
  columns,
  actions,
  phone,
  sticky = false,
  className,
  layout = {},
  tools,
  isFolded,
}: WideTableProps<Row>) {
  const { t } = useI18n()
  const table = useRef<HTMLTableElement>(null)
  const { tableRef, widths, headProps, headEnd } = layout
  useImperativeHandle(tableRef, () => table.current as HTMLTableElement, [])
  useSteadyColumns(table, rows.length > FIRST_LOTS * LOT_SIZE && !widths && !isFolded)
  const columnCount = columns.length + (actions ? 1 : 0)
  const isWhole = lots.length <= FIRST_LOTS

  return (
    <ScrollArea sticky={sticky}>
      <table
        ref={table}
        className={classes('qc-table', phone === 'fold' && 'is-fold', widths && 'is-resizable', className)}
        aria-label={label}
        aria-rowcount={isWhole ? undefined : rows.length + 1}
      >
        {widths && (
          <colgroup>
            {columns.map(({ id }) => (
              <col key={id} style={{ width: widths[id] }} />
            ))}
            {actions && <col />}
          </colgroup>
        )}
        <thead>
          <tr>
            {columns.map(column => (
              <th key={column.id} className={column.numeric ? 'is-num' : undefined} {...headProps?.(column)}>
                {t(column.label)}
                {column.hint && <TermHint text={t(column.hint)} />}
                {headEnd?.(column)}
              </th>
            ))}
            {actions && <th>{t('操作')}</th>}
          </tr>
        </thead>
        {lots.map(({ index, lot }) => (
          <RowLot
            key={index}
            index={index}
            rowCount={lot.length}
            guessedRowHeight={ROW_HEIGHT}
            columnCount={columnCount}
            draw={() =>
              lot.map((row, place) => (
                <TableRow
                  key={idOf(row)}
                  row={row}
                  // Below the headings, which are the first row.
                  rowIndex={isWhole ? undefined : index * LOT_SIZE + place + 2}
                  columns={columns}
                  tools={tools}
                  look={actions ? lookOf(tools, row) : null}
                />
              ))
            }
          />
        ))}
      </table>
    </ScrollArea>
  )
}

/** The same functions at every drawing, over the actions of the latest one. */
function useRowTools<Row>(actions: DataTableProps<Row>['actions']): RowTools<Row> {
  const latest = useLatest(actions)
  return useMemo(
    () => ({
      actionsOf: row => latest.current?.(row) ?? [],
      select: (row, index) => latest.current?.(row)[index]?.onSelect?.(),
    }),
    [latest],
  )
}

/** What the actions of a row look like: the row is drawn again when this changes, not with every new closure. */
const lookOf = <Row,>({ actionsOf }: RowTools<Row>, row: Row): string => JSON.stringify(actionsOf(row))

interface RowProps<Row> {
  readonly row: Row
  readonly columns: readonly Column<Row>[]
  readonly tools: RowTools<Row>
  /** Null where the table has no actions. */
  readonly look: string | null
}

interface TableRowProps<Row> extends RowProps<Row> {
  /** Its place among all rows, where not all of them exist. */
  readonly rowIndex: number | undefined
}

function TableRowView<Row>({ row, columns, tools, look, rowIndex }: TableRowProps<Row>) {
  const { t } = useI18n()
  return (
    <tr aria-rowindex={rowIndex}>
      {columns.map(({ id, label, cell, numeric, wrap, place }) => {
        const content = cell(row)
        return (
          <td
            key={id}
            className={
              classes(numeric && 'is-num', wrap && 'is-wrap', FOLD_CLASSES[place ?? 'fact']) || undefined
            }
            data-label={numeric && (place ?? 'fact') === 'fact' ? t(label) : undefined}
          >
            {isNothing(content) ? <span className="qc-dim">—</span> : content}
          </td>
        )
      })}
      {look !== null && (
        <td className="qc-row-acts">
          <RowActions
            actions={tools.actionsOf(row)}
            inCard={false}
            onSelect={index => tools.select(row, index)}
          />
        </td>
      )}
    </tr>
  )
}

const FOLD_CLASSES = {
  title: 'is-title',
  state: 'is-sum',
  sub: '',
  line: '',
  fact: '',
  none: 'qc-hide-mobile',
} as const

function CardRowView<Row>({ row, columns, tools }: RowProps<Row>) {
  const actions = tools.actionsOf(row)
  return (
    <RecordCard row={row} columns={columns}>
      {actions.length > 0 && (
        <RowActions actions={actions} inCard onSelect={index => tools.select(row, index)} />
      )}
    </RecordCard>
  )
}

// `memo` forgets that a component is generic.
const TableRow = memo(TableRowView) as typeof TableRowView
const CardRow = memo(CardRowView) as typeof CardRowView
