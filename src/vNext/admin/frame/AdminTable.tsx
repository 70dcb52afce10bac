import type { ComponentProps } from 'react'
import { Card, classes, PagedTable, Skeleton } from '../../shell/kit/ui'
import { showNoAccess } from './AdminPage'

interface AdminTableProps<Row>
  extends Omit<ComponentProps<typeof PagedTable<Row>>, 'refused' | 'skeleton' | 'frame'> {
  /** The class of the card around the rows. */
  readonly cardClass?: string
  /** Names the card; shown as it is, like the note. */
  readonly cardLabel?: string
  /** Stands below the rows and holds for all of them. */
  readonly note?: string
}

/** Rows of the console that come page by page, in a card of their own. */
export function AdminTable<Row>({ cardClass, cardLabel, note, ...table }: AdminTableProps<Row>) {
  return (
    <PagedTable<Row>
      {...table}
      refused={showNoAccess}
      skeleton={<Skeleton height={320} radius={16} />}
      frame={rows => (
        <Card flush className={classes('qc-admin-list', cardClass)} aria-label={cardLabel}>
          {rows}
          {note && <p className="qc-admin-note">{note}</p>}
        </Card>
      )}
    />
  )
}
