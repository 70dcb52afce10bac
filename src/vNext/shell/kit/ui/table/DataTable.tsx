import { useCallback, useDeferredValue, useMemo } from 'react'
import { useNarrow } from '../useNarrow'
import { CardList } from './CardList'
import { linesOf, lotsOf } from './lots'
import { FIRST_LOTS, LOT_SIZE } from './RowLot'
import { SearchedRows, useRowWords } from './RowSpace'
import { useRowTools } from './rowTools'
import type { DataTableProps } from './tableProps'
import { WideTable } from './WideTable'
import { wordsOf } from './wordsOf'

/** Rows of records: a table where there is room, on phones the same values and actions as cards. */
export function DataTable<Row>(props: DataTableProps<Row>) {
  const { columns, cardColumns = columns, phone = 'cards', live = false } = props
  const firstLotSize = live ? FIRST_LOTS * LOT_SIZE : LOT_SIZE
  const isNarrow = useNarrow()
  // A new filter may change every row in sight; typing it goes first.
  const rows = useDeferredValue(props.rows)
  const groups = useDeferredValue(props.groups)
  const listKey = useDeferredValue(props.listKey)
  const tools = useRowTools(props.actions)
  const lots = useMemo(() => lotsOf(linesOf(rows, groups), firstLotSize), [rows, groups, firstLotSize])
  const words = useRowWords(
    useCallback(
      index =>
        lots[index]?.lot
          .map(line => (line.head ? (line.head.words ?? '') : wordsOf(cardColumns, line.row)))
          .join('\n') ?? '',
      [lots, cardColumns],
    ),
  )

  return (
    <SearchedRows value={words}>
      {isNarrow && phone === 'cards' ? (
        <CardList {...props} columns={cardColumns} lots={lots} tools={tools} />
      ) : (
        <WideTable {...props} lots={lots} listKey={listKey} tools={tools} isFolded={isNarrow} />
      )}
    </SearchedRows>
  )
}
