import { ChevronRight } from 'lucide-react'
import { type CSSProperties, createContext, useContext } from 'react'
import type { RechargeCodeBatch } from '../../../core/api/types'
import { useI18n } from '../../../core/i18n/LanguageProvider'
import { translate } from '../../../core/i18n/translate'
import { formatCount, formatDate, formatMoney } from '../../../shell/kit/format'
import { ACTIONS_COLUMN, Chip, type Column } from '../../../shell/kit/ui'
import { PaidAmountNote } from './PaidAmountNote'

/** Codes that can still be redeemed. */
export const remainingOf = ({ quantity, redeemedCount, disabledCount }: RechargeCodeBatch): number =>
  quantity - redeemedCount - disabledCount

/** What there is to say of a batch of which nothing remains. */
export const usedUpState = ({ disabledCount }: RechargeCodeBatch) =>
  disabledCount > 0
    ? ({ label: '已作废', tone: 'danger' } as const)
    : ({ label: '已兑完', tone: 'neutral' } as const)

const numberOf = ({ id }: RechargeCodeBatch) => id.slice(0, 8)

interface UnfoldedBatch {
  readonly openId: string
  readonly toggle: (batchId: string) => void
}

/** Tells the chevrons which batch is unfolded, without drawing every row anew. */
export const UnfoldedBatchContext = createContext<UnfoldedBatch>({ openId: '', toggle: () => {} })

export const BATCH_COLUMNS: readonly Column<RechargeCodeBatch>[] = [
  {
    id: 'batch',
    label: '批次',
    place: 'sub',
    cell: batch => <BatchFold batch={batch} />,
    inCard: batch => <BatchNumber batch={batch} />,
    words: numberOf,
  },
  { id: 'note', label: '备注', place: 'line', wrap: true, cell: ({ note }) => note },
  {
    id: 'face',
    label: '单张面额',
    place: 'title',
    numeric: true,
    cell: batch => (
      <>
        <b>{formatMoney(batch.amountMicrounits)}</b>
        <PaidAmountNote {...batch} />
      </>
    ),
    inCard: batch => (
      <>
        {`${formatMoney(batch.amountMicrounits)} × ${formatCount(batch.quantity)}`}
        <PaidAmountNote {...batch} />
      </>
    ),
  },
  {
    id: 'quantity',
    label: '数量',
    place: 'none',
    numeric: true,
    cell: ({ quantity }) => formatCount(quantity),
  },
  { id: 'redeemed', label: '已兑换', numeric: true, cell: batch => <RedeemedShare batch={batch} /> },
  {
    id: 'voided',
    label: '已作废',
    numeric: true,
    cell: ({ disabledCount }) =>
      disabledCount > 0 && <span className="is-danger">{formatCount(disabledCount)}</span>,
  },
  {
    id: 'expiry',
    label: '有效期至',
    cell: ({ expiresAt }) =>
      expiresAt ? formatDate(expiresAt) : <span className="qc-batch-lasting">{translate('长期有效')}</span>,
  },
  { id: 'created', label: '创建时间', place: 'sub', cell: ({ createdAt }) => formatDate(createdAt) },
  {
    ...ACTIONS_COLUMN,
    place: 'state',
    inCard: batch => remainingOf(batch) <= 0 && <UsedUpChip batch={batch} />,
  },
]

function BatchNumber({ batch }: { readonly batch: RechargeCodeBatch }) {
  return <code className="qc-admin-code">{numberOf(batch)}</code>
}

function BatchFold({ batch }: { readonly batch: RechargeCodeBatch }) {
  const { t } = useI18n()
  const { openId, toggle } = useContext(UnfoldedBatchContext)
  const isOpen = openId === batch.id
  return (
    <button
      type="button"
      className="qc-batch-fold"
      aria-expanded={isOpen}
      title={t(isOpen ? '收起明细' : '逐码明细')}
      onClick={() => toggle(batch.id)}
    >
      <ChevronRight size={14} className="qc-icon" />
      <BatchNumber batch={batch} />
    </button>
  )
}

/** The number stands on a line that fills as the codes are used. */
function RedeemedShare({ batch: { redeemedCount, quantity } }: { readonly batch: RechargeCodeBatch }) {
  const share = { '--share': `${quantity > 0 ? (redeemedCount / quantity) * 100 : 0}%` } as CSSProperties
  return (
    <span className="qc-batch-used" style={share}>
      {formatCount(redeemedCount)}
      <span className="qc-muted"> / {formatCount(quantity)}</span>
    </span>
  )
}

function UsedUpChip({ batch }: { readonly batch: RechargeCodeBatch }) {
  const { t } = useI18n()
  const { label, tone } = usedUpState(batch)
  return <Chip tone={tone}>{t(label)}</Chip>
}
