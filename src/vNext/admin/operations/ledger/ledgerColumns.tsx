import type { AdminLedgerEntry } from '../../../core/api/types'
import { translate } from '../../../core/i18n/translate'
import { formatDateTime, formatMoney } from '../../../shell/kit/format'
import { Chip, type Column } from '../../../shell/kit/ui'
import { ADMIN_LEDGER_TYPE_LABELS } from './ledgerTypes'

interface Person {
  readonly displayName: string | null
  readonly email: string
}

const nameOf = ({ displayName, email }: Person) => (
  <span className="qc-flows-name" title={email}>
    {displayName || email}
  </span>
)

export const LEDGER_COLUMNS: readonly Column<AdminLedgerEntry>[] = [
  { id: 'time', label: '时间', place: 'sub', cell: ({ createdAt }) => formatDateTime(createdAt) },
  {
    id: 'user',
    label: 'aop.thUser',
    place: 'title',
    cell: ({ user }) => (user ? nameOf(user) : <span className="qc-muted">{translate('系统')}</span>),
  },
  {
    id: 'type',
    label: '类型',
    place: 'state',
    // A type that came after this version shows as the backend calls it.
    cell: ({ type }) => <Chip tone="neutral">{translate(ADMIN_LEDGER_TYPE_LABELS[type] ?? type)}</Chip>,
  },
  { id: 'operator', label: '操作人', cell: ({ operator }) => operator && nameOf(operator) },
  {
    id: 'description',
    label: '摘要',
    wrap: true,
    place: 'line',
    cell: ({ description }) => description && translate(description),
  },
  {
    id: 'amount',
    label: '金额',
    numeric: true,
    cell: ({ amountMicrounits: amount }) => (
      <b className={amount > 0 ? 'qc-flows-in' : undefined}>{formatMoney(amount, { signed: true })}</b>
    ),
  },
  {
    id: 'balance',
    label: '变动后余额',
    numeric: true,
    cell: ({ availableAfterMicrounits }) => formatMoney(availableAfterMicrounits),
  },
]

/** In a card the money comes first. */
export const LEDGER_CARD_COLUMNS = LEDGER_COLUMNS.toSorted(
  (a, b) => Number(a.id === 'operator') - Number(b.id === 'operator'),
)
