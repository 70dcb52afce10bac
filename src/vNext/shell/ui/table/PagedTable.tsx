import type { ReactNode } from 'react'
import type { ApiError } from '../../../core/errors'
import type { LoadedPages } from '../../data/usePagedList'
import { ListFoot } from '../ListFoot'
import { Loaded } from '../Loaded'
import { DataTable, type DataTableProps } from './DataTable'

interface PagedTableProps<Row> extends Omit<DataTableProps<Row>, 'rows'> {
  /** What `usePages` gave. */
  readonly list: LoadedPages<Row>
  /** Where there are no rows at all, or none for these filters. */
  readonly empty: ReactNode
  /** What a user sees who may not see the list. */
  readonly refused?: (error: ApiError) => ReactNode
}

/** A table of rows that come page by page, with all that may stand in its place or below it. */
export function PagedTable<Row>({ list, empty, refused, ...table }: PagedTableProps<Row>) {
  const isEmpty = list.items.length === 0 && list.foot.phase === 'end'
  return (
    <Loaded state={list.first} refused={refused} noticeAlign="flush">
      {() =>
        isEmpty ? (
          empty
        ) : (
          <>
            <DataTable {...table} rows={list.items} />
            <ListFoot list={list} />
          </>
        )
      }
    </Loaded>
  )
}
