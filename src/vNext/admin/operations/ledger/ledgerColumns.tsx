import type { AdminLedgerEntry, LedgerEntryType } from '../../../core/api/types'
import { useI18n } from '../../../core/i18n/LanguageProvider'
import { formatDateTime, formatMoney } from '../../../shell/format'
import { Chip, type Column } from '../../../shell/ui'
import { ADMIN_LEDGER_TYPE_LABELS } from './ledgerTypes'

export const LEDGER_COLUMNS: readonly Column<AdminLedgerEntry>[] = [
  {
    id: 'time',
    label: '时间',
    place: 'sub',
    cell: ({ createdAt }) => <span className="qc-num">{formatDateTime(createdAt)}</span>,
  },
  {
    id: 'user',
    label: 'aop.thUser',
    place: 'title',
    cell: ({ user }) => (user ? <PersonName person={user} /> : <TheSystem />),
  },
  { id: 'type', label: '类型', place: 'state', cell: ({ type }) => <TypeChip type={type} /> },
  {
    id: 'operator',
    label: '操作人',
    cell: ({ operator }) => operator && <PersonName person={operator} />,
  },
  { id: 'description', label: '摘要', wrap: true, place: 'line', cell: ({ description }) => description },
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

interface Person {
  readonly displayName: string | null
  readonly email: string
}

function PersonName({ person: { displayName, email } }: { readonly person: Person }) {
  return (
    <span className="qc-flows-name" title={email}>
      {displayName || email}
    </span>
  )
}

function TheSystem() {
  const { t } = useI18n()
  return <span className="qc-muted">{t('系统')}</span>
}

/** A type that came after this version shows as the backend calls it. */
function TypeChip({ type }: { readonly type: LedgerEntryType }) {
  const { t } = useI18n()
  return <Chip tone="neutral">{t(ADMIN_LEDGER_TYPE_LABELS[type] ?? type)}</Chip>
}
