import type { ReactNode } from 'react'
import type { QichuanApi } from '../../../../core/api/QichuanApi'
import { useApi } from '../../../../core/contexts'
import { useAsyncResource } from '../../../../shell/kit/data/useAsyncResource'
import { routeHref } from '../../../../shell/kit/routing/route'
import { type Column, DataTable, Dialog, Loaded, StateBlock } from '../../../../shell/kit/ui'
import { SkeletonRows } from '../../../../shell/kit/ui/SkeletonRows'
import type { AdminPath } from '../../../frame/navItems'
import './detailDialog.css'

export interface DetailDialogProps {
  readonly open: boolean
  readonly onClose: () => void
}

interface Figures<Row, Totals> {
  readonly totals: Totals
  readonly items: readonly Row[]
}

/** What lies behind a figure of the home. All texts are shown as they are. */
interface DetailProps<Row, Totals> {
  readonly title: string
  readonly load: (admin: QichuanApi['admin']) => Promise<Figures<Row, Totals>>
  readonly errorTitle: string
  readonly skeletonRows: number
  readonly summary: (totals: Totals) => string
  readonly columns: readonly Column<Row>[]
  readonly idOf: (row: Row) => string
  readonly empty: { readonly title: string; readonly hint: string }
  readonly note: string
  readonly more: { readonly label: string; readonly path: AdminPath }
}

export function DetailDialog<Row, Totals>({
  open,
  onClose,
  ...detail
}: DetailDialogProps & DetailProps<Row, Totals>) {
  return (
    <Dialog open={open} onClose={onClose} title={detail.title} width={680}>
      <Detail {...detail} />
    </Dialog>
  )
}

/** Lives as long as the dialog is open: every opening reads afresh. */
function Detail<Row, Totals>({ load, ...detail }: DetailProps<Row, Totals>) {
  const { admin } = useApi()
  const figures = useAsyncResource(() => load(admin), [admin])
  return (
    <Loaded
      state={figures}
      errorTitle={detail.errorTitle}
      skeleton={<SkeletonRows count={detail.skeletonRows} height={40} radius={8} />}
    >
      {({ totals, items }) => (
        <div className="qc-homedetail">
          <p>{detail.summary(totals)}</p>
          {items.length === 0 ? (
            <StateBlock title={detail.empty.title} hint={detail.empty.hint} />
          ) : (
            <DataTable
              label={detail.title}
              phone="fold"
              rows={items}
              idOf={detail.idOf}
              columns={detail.columns}
            />
          )}
          <footer>
            {detail.note} <a href={routeHref(detail.more.path)}>{detail.more.label}</a>
          </footer>
        </div>
      )}
    </Loaded>
  )
}

/** A word or number that hurts. */
export const hurting = (content: ReactNode, hurts = true): ReactNode =>
  hurts ? <span className="qc-homedetail-bad">{content}</span> : content
