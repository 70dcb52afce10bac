import { useMemo } from 'react'
import type { AdminUser } from '../../../core/api/types'
import { useI18n } from '../../../core/i18n/LanguageProvider'
import type { TableLayout } from '../../../shell/kit/ui'
import { useResizableColumns } from '../../shared/resizableColumns'
import { useDragReorder } from '../../shared/useDragReorder'
import type { UserChanged } from './userChanges'
import { userTableColumns } from './userColumns'

const COLUMN_ORDER_KEY = 'qc.admin.users.colorder.v1'
const COLUMN_WIDTHS_KEY = 'qc.admin.users.colw.v1'

const idOf = ({ id }: { readonly id: string }) => id

/** The columns in the order and widths that the staff at this device have given them. */
export function useUserTable(onNoteSaved: UserChanged) {
  const { t } = useI18n()
  const defaults = useMemo(() => userTableColumns(onNoteSaved), [onNoteSaved])
  const order = useDragReorder(defaults, idOf, COLUMN_ORDER_KEY, { axis: 'x' })
  const columns = order.orderedItems
  const { tableRef, colWidths, tableWidth, resizerProps } = useResizableColumns(columns, COLUMN_WIDTHS_KEY)

  const layout: TableLayout<AdminUser> = {
    tableRef,
    widths: colWidths,
    width: tableWidth,
    headProps: ({ id }) => ({
      ...order.dragProps(id),
      className: order.dropClass(id),
      title: t('拖动调整列顺序 · 双击恢复默认列序'),
      onDoubleClick(event) {
        const isOnGrip = event.target instanceof Element && event.target.closest('.qc-col-resizer')
        if (!isOnGrip) order.resetOrder()
      },
    }),
    headEnd: column => <span {...resizerProps(column)} />,
  }
  return { columns, layout }
}
