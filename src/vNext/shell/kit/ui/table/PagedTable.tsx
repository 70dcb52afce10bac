import { type ReactNode, useState } from 'react'
import type { ApiError } from '../../../../core/errors'
import type { LoadedPages } from '../../data/usePagedList'
import { ListFoot } from '../ListFoot'
import { Loaded } from '../Loaded'
import { DataTable } from './DataTable'
import type { DataTableProps } from './tableProps'

interface PagedTableProps<Row> extends Omit<DataTableProps<Row>, 'rows' | 'isAwaiting' | 'listKey'> {
  /** What `usePages` gave. */
  readonly list: LoadedPages<Row>
  /** Where there are no rows at all, or none for these filters. */
  readonly empty: ReactNode
  /** What a user sees who may not see the list. */
  readonly refused?: (error: ApiError) => ReactNode
  /** In the shape of the rows, while there are none. */
  readonly skeleton?: ReactNode
  /** What the rows stand in, such as a card; what is told of the list as a whole stays outside. */
  readonly frame?: (rows: ReactNode) => ReactNode
}

/** A table of rows that come page by page, with all that may stand in its place or below it. */
export function PagedTable<Row>({
  list,
  empty,
  refused,
  skeleton,
  frame = rows => rows,
  ...table
}: PagedTableProps<Row>) {
  const { first, foot, items } = list
  const listKey = useShownFilters(list)
  // Rows that the filters did not ask for never look like those that they did: also not after a failure.
  const isAwaiting = first.status === 'loading' || listKey !== list.filters
  // While other rows are awaited, or did not come, the list stays what it was: empty too.
  const isEmpty = items.length === 0 && (foot.phase === 'end' || foot.phase === 'unknown')
  return (
    <Loaded state={first} refused={refused} skeleton={skeleton} noticeAlign="flush">
      {() =>
        isEmpty ? (
          frame(empty)
        ) : (
          <>
            {frame(<DataTable {...table} rows={items} listKey={listKey} isAwaiting={isAwaiting} />)}
            <ListFoot list={list} />
          </>
        )
      }
    </Loaded>
  )
}

/** The filters of the rows that are there; those that were chosen since count once their rows have come. */
function useShownFilters<Row>({ first: { status, data }, filters }: LoadedPages<Row>): unknown {
  const [shown, setShown] = useState({ data, filters })
  if (status === 'ready' && data !== shown.data) setShown({ data, filters })
  return shown.filters
}
