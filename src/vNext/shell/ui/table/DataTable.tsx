import {
  Fragment,
  memo,
  type ReactNode,
  type Ref,
  useDeferredValue,
  useImperativeHandle,
  useMemo,
  useRef,
} from 'react'
import { useI18n } from '../../../core/i18n/LanguageProvider'
import { classes } from '../classes'
import { ScrollArea } from '../ScrollArea'
import { TermHint } from '../TermHint'
import { useNarrow } from '../useNarrow'
import {
  ACTIONS_COLUMN,
  type Column,
  type ElementProps,
  isNothing,
  type RowAction,
  type RowGroup,
} from './columns'
import { RecordCard } from './RecordCard'
import { RowActions } from './RowActions'
import { CutCells, FIRST_LOTS, LOT_SIZE, LotContents } from './RowLot'
import { Stretches } from './Stretches'
import { useFocusInRows } from './useFocusInRows'
import { useSteadyColumns } from './useSteadyColumns'

const ROW_HEIGHT = 45
const CARD_HEIGHT = 190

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

interface RowTools<Row> {
  readonly actionsOf: (row: Row) => readonly RowAction[]
  readonly select: (row: Row, index: number) => void
}

type Line<Row> = { readonly row: Row; readonly head?: never } | { readonly head: RowGroup<Row> }

/** Rows of records: a table where there is room, on phones the same values and actions as cards. */
export function DataTable<Row>(props: DataTableProps<Row>) {
  const { label, idOf, columns, cardColumns = columns, below, phone = 'cards', isAwaiting = false } = props
  const firstLotSize = props.live ? FIRST_LOTS * LOT_SIZE : LOT_SIZE
  const isNarrow = useNarrow()
  // A new filter may change every row in sight; typing it goes first.
  const rows = useDeferredValue(props.rows)
  const groups = useDeferredValue(props.groups)
  const listKey = useDeferredValue(props.listKey)
  const cards = useRef<HTMLElement>(null)
  const focusInCards = useFocusInRows(cards)
  const tools = useRowTools(props.actions)
  const lots = useMemo(() => lotsOf(linesOf(rows, groups), firstLotSize), [rows, groups, firstLotSize])

  if (isNarrow && phone === 'cards') {
    return (
      <section
        ref={cards}
        className={classes('qc-admin-cards', isAwaiting && 'is-awaiting')}
        aria-label={label}
        aria-busy={isAwaiting || undefined}
        {...focusInCards}
      >
        <LotContents
          value={index => {
            const lot = lots[index]?.lot ?? []
            return {
              rows: lot,
              draw: () =>
                lot.map(line =>
                  line.head ? (
                    <div key={`group ${line.head.id}`}>{line.head.head}</div>
                  ) : (
                    <CardRow
                      key={idOf(line.row)}
                      id={idOf(line.row)}
                      row={line.row}
                      columns={cardColumns}
                      tools={tools}
                      look={lookOf(tools, line.row)}
                      below={below?.(line.row)}
                    />
                  ),
                ),
            }
          }}
        >
          <Stretches lots={lots} guessedRowHeight={CARD_HEIGHT} inTable={false} />
        </LotContents>
      </section>
    )
  }
  return <WideTable {...props} lots={lots} listKey={listKey} tools={tools} isFolded={isNarrow} />
}

const linesOf = <Row,>(rows: readonly Row[], groups: readonly RowGroup<Row>[] | undefined): Line<Row>[] =>
  groups ? groups.flatMap(head => [{ head }, ...head.rows.map(row => ({ row }))]) : rows.map(row => ({ row }))

interface Lot<Row> {
  readonly index: number
  /** The place of its first line among all. */
  readonly start: number
  readonly lot: readonly Line<Row>[]
}

function lotsOf<Row>(lines: readonly Line<Row>[], firstSize: number): readonly Lot<Row>[] {
  const lots: Lot<Row>[] = []
  for (let start = 0; start < lines.length; ) {
    const end = start + (start === 0 ? firstSize : LOT_SIZE)
    lots.push({ index: lots.length, start, lot: lines.slice(start, end) })
    start = end
  }
  return lots
}

interface WideTableProps<Row> extends Omit<DataTableProps<Row>, 'rows' | 'groups'> {
  readonly lots: readonly Lot<Row>[]
  readonly tools: RowTools<Row>
  readonly isFolded: boolean
}

function WideTable<Row>({
  label,
  lots,
  idOf,
  columns: given,
  actions,
  below,
  phone,
  sticky = false,
  isAwaiting = false,
  listKey,
  className,
  rowHeight = ROW_HEIGHT,
  layout = {},
  tools,
  isFolded,
}: WideTableProps<Row>) {
  const { t } = useI18n()
  const table = useRef<HTMLTableElement>(null)
  const { tableRef, widths, width, headProps, headEnd } = layout
  useImperativeHandle(tableRef, () => table.current as HTMLTableElement, [])
  const focusInRows = useFocusInRows(table)
  const isWhole = lots.length <= FIRST_LOTS
  useSteadyColumns(table, !isWhole && !widths && !isFolded)
  const hasActions = actions !== undefined
  const columns = useMemo(
    () =>
      !hasActions || given.some(({ id }) => id === ACTIONS_COLUMN.id) ? given : [...given, ACTIONS_COLUMN],
    [given, hasActions],
  )
  const lineCount = lots.reduce((count, { lot }) => count + lot.length, 0)

  return (
    <ScrollArea
      sticky={sticky}
      keep={sticky ? label : undefined}
      contentKey={listKey}
      className={isAwaiting ? 'is-awaiting' : undefined}
    >
      <table
        ref={table}
        style={widths && width ? { width } : undefined}
        className={classes('qc-table', phone === 'fold' && 'is-fold', widths && 'is-resizable', className)}
        aria-label={label}
        aria-busy={isAwaiting || undefined}
        aria-rowcount={isWhole ? undefined : lineCount + 1}
        {...focusInRows}
      >
        {widths && (
          <colgroup>
            {/* The last one takes what is left of the card: an edge that is dragged stays under the pointer */}
            {columns.map(({ id }, index) => (
              <col key={id} style={index < columns.length - 1 ? { width: widths[id] } : undefined} />
            ))}
          </colgroup>
        )}
        <thead>
          <tr>
            {columns.map(column => {
              const { className: look, ...head } = headProps?.(column) ?? {}
              return (
                <th
                  key={column.id}
                  {...head}
                  className={
                    classes(column.numeric && 'is-num', column.id === ACTIONS_COLUMN.id && 'is-acts', look) ||
                    undefined
                  }
                >
                  {t(column.label)}
                  {column.hint && <TermHint text={t(column.hint)} />}
                  {headEnd?.(column)}
                </th>
              )
            })}
          </tr>
        </thead>
        <CutCells value={Boolean(widths)}>
          <TableRows
            lots={lots}
            isWhole={isWhole}
            rowHeight={rowHeight}
            idOf={idOf}
            columns={columns}
            tools={tools}
            actions={actions}
            below={below}
          />
        </CutCells>
      </table>
    </ScrollArea>
  )
}

interface TableRowsProps<Row>
  extends Pick<WideTableProps<Row>, 'lots' | 'idOf' | 'columns' | 'tools' | 'below'> {
  readonly isWhole: boolean
  readonly rowHeight: number
  /** Only so that other actions draw the rows again; `tools` runs them. */
  readonly actions: DataTableProps<Row>['actions']
}

/** Apart from the headings, so that a column that is being resized leaves the rows alone. */
function TableRowsView<Row>({ lots, isWhole, rowHeight, idOf, columns, tools, below }: TableRowsProps<Row>) {
  const drawLine = (line: Line<Row>, place: number) => {
    // Below the headings, which are the first row.
    const rowIndex = isWhole ? undefined : place + 2
    if (line.head) {
      return (
        <tr key={`group ${line.head.id}`} aria-rowindex={rowIndex} className="qc-table-group">
          <td colSpan={columns.length}>{line.head.head}</td>
        </tr>
      )
    }
    const { row } = line
    const unfolded = below?.(row)
    const isUnfolded = !isNothing(unfolded)
    return (
      <Fragment key={idOf(row)}>
        <TableRow
          id={idOf(row)}
          row={row}
          rowIndex={rowIndex}
          columns={columns}
          tools={tools}
          look={lookOf(tools, row)}
          isUnfolded={isUnfolded}
        />
        {isUnfolded && (
          <tr className="qc-table-below">
            <td colSpan={columns.length}>{unfolded}</td>
          </tr>
        )}
      </Fragment>
    )
  }
  return (
    <LotContents
      value={index => {
        const { lot, start } = lots[index] ?? NO_LOT
        return { rows: lot, draw: () => lot.map((line, place) => drawLine(line, start + place)) }
      }}
    >
      <Stretches lots={lots} guessedRowHeight={rowHeight} inTable />
    </LotContents>
  )
}

const NO_LOT = { lot: [], start: 0 }

/** The same functions at every drawing, over the actions of the latest one. */
function useRowTools<Row>(actions: DataTableProps<Row>['actions']): RowTools<Row> {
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
const lookOf = <Row,>({ actionsOf }: RowTools<Row>, row: Row): string => JSON.stringify(actionsOf(row))

interface RowProps<Row> {
  readonly id: string
  readonly row: Row
  readonly columns: readonly Column<Row>[]
  readonly tools: RowTools<Row>
  readonly look: string
}

interface TableRowProps<Row> extends RowProps<Row> {
  /** Its place among all rows, where not all of them exist. */
  readonly rowIndex: number | undefined
  /** More about it stands below. */
  readonly isUnfolded: boolean
}

function TableRowView<Row>({ id, row, columns, tools, rowIndex, isUnfolded }: TableRowProps<Row>) {
  const { t } = useI18n()
  return (
    <tr data-row={id} aria-rowindex={rowIndex} className={isUnfolded ? 'is-unfolded' : undefined}>
      {columns.map(({ id: columnId, label, cell, numeric, wrap, place }) => {
        if (columnId === ACTIONS_COLUMN.id) {
          return (
            <td key={columnId} className="qc-row-acts">
              <RowActions
                actions={tools.actionsOf(row)}
                inCard={false}
                onSelect={index => tools.select(row, index)}
              />
            </td>
          )
        }
        const content = cell(row)
        return (
          <td
            key={columnId}
            className={
              classes(numeric && 'is-num', wrap && 'is-wrap', FOLD_CLASSES[place ?? 'fact']) || undefined
            }
            data-label={numeric && (place ?? 'fact') === 'fact' ? t(label) : undefined}
          >
            {isNothing(content) ? <span className="qc-dim">—</span> : content}
          </td>
        )
      })}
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

interface CardRowProps<Row> extends RowProps<Row> {
  readonly below: ReactNode
}

function CardRowView<Row>({ id, row, columns, tools, below }: CardRowProps<Row>) {
  const actions = tools.actionsOf(row)
  return (
    <RecordCard id={id} row={row} columns={columns} below={below}>
      {actions.some(({ isNote }) => !isNote) && (
        <RowActions actions={actions} inCard onSelect={index => tools.select(row, index)} />
      )}
    </RecordCard>
  )
}

// `memo` forgets that a component is generic.
const TableRow = memo(TableRowView) as typeof TableRowView
const TableRows = memo(TableRowsView) as typeof TableRowsView
const CardRow = memo(CardRowView) as typeof CardRowView
