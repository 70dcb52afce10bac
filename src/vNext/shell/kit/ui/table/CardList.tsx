import { memo, type ReactNode, useRef } from 'react'
import { classes } from '../classes'
import type { Lot } from './lots'
import { RecordCard } from './RecordCard'
import { RowActions } from './RowActions'
import { FIRST_LOTS, LotContents } from './RowLot'
import { lookOf, type RowProps, type RowTools } from './rowTools'
import { Stretches } from './Stretches'
import type { DataTableProps } from './tableProps'
import { useFocusInRows } from './useFocusInRows'
import { useTypicalHeight } from './useTypicalHeight'

const CARD_HEIGHT = 190

interface CardListProps<Row>
  extends Pick<DataTableProps<Row>, 'label' | 'idOf' | 'columns' | 'below' | 'isAwaiting'> {
  readonly lots: readonly Lot<Row>[]
  readonly tools: RowTools<Row>
}

/** The table on a phone: a card for each row, with all that can be done. */
export function CardList<Row>({
  label,
  lots,
  idOf,
  columns,
  below,
  isAwaiting = false,
  tools,
}: CardListProps<Row>) {
  const cards = useRef<HTMLElement>(null)
  const focusInRows = useFocusInRows(cards)
  const cardHeight = useTypicalHeight(cards, CARD_HEIGHT, lots.length > FIRST_LOTS)
  return (
    <section
      ref={cards}
      className={classes('qc-admin-cards', isAwaiting && 'is-awaiting')}
      aria-label={label}
      aria-busy={isAwaiting || undefined}
      {...focusInRows}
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
                    columns={columns}
                    tools={tools}
                    look={lookOf(tools, line.row)}
                    below={below?.(line.row)}
                  />
                ),
              ),
          }
        }}
      >
        <Stretches lots={lots} guessedRowHeight={cardHeight} inTable={false} />
      </LotContents>
    </section>
  )
}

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
const CardRow = memo(CardRowView) as typeof CardRowView
