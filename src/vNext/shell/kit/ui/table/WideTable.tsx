import { Fragment, memo, useImperativeHandle, useMemo, useRef } from 'react'
import { useI18n } from '../../../../core/i18n/LanguageProvider'
import { classes } from '../classes'
import { ScrollArea } from '../ScrollArea'
import { TermHint } from '../TermHint'
import { ACTIONS_COLUMN, isNothing } from './columns'
import type { Line, Lot } from './lots'
import { CutCells, FIRST_LOTS, LotContents } from './RowLot'
import { lookOf, type RowTools } from './rowTools'
import { Stretches } from './Stretches'
import { TableRow } from './TableRow'
import type { DataTableProps } from './tableProps'
import { useFocusInRows } from './useFocusInRows'
import { useSteadyColumns } from './useSteadyColumns'

const ROW_HEIGHT = 45

interface WideTableProps<Row> extends Omit<DataTableProps<Row>, 'rows' | 'groups'> {
  readonly lots: readonly Lot<Row>[]
  readonly tools: RowTools<Row>
  readonly isFolded: boolean
}

export function WideTable<Row>({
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

// `memo` forgets that a component is generic.
const TableRows = memo(TableRowsView) as typeof TableRowsView
