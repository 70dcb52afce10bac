import type { LedgerEntry, TransactionFilterType } from '../../../core/api/types'
import { useApi } from '../../../core/contexts'
import { useI18n } from '../../../core/i18n/LanguageProvider'
import { useKept } from '../../../shell/kit/data/useKept'
import { dayEndIso, dayStartIso } from '../../../shell/kit/format'
import { useHashRoute } from '../../../shell/kit/routing/useHashRoute'
import {
  Button,
  Choice,
  DateInput,
  FieldError,
  FilterRow,
  PageHeader,
  Screen,
  StateBlock,
} from '../../../shell/kit/ui'
import { HistoryList } from '../HistoryList'
import { LedgerEntryRow } from './LedgerEntryRow'
import { LEDGER_TYPE_FILTERS } from './ledgerTypes'
import './walletTransactionsPage.css'

interface LedgerFilters {
  readonly type: TransactionFilterType | ''
  /** Days as date fields give them; empty for none. */
  readonly start: string
  readonly end: string
}

const UNFILTERED: LedgerFilters = { type: '', start: '', end: '' }

const isFiltered = ({ type, start, end }: LedgerFilters) => Boolean(type || start || end)
/** While a year is typed, date fields tell of the years 2, 20 and 202. */
const isTyping = ({ start, end }: LedgerFilters) => start.startsWith('0') || end.startsWith('0')
const isBackwards = (filters: LedgerFilters) =>
  filters.start !== '' && filters.end !== '' && filters.start > filters.end && !isTyping(filters)

/** Every movement of the user's balance. */
export function WalletTransactionsPage() {
  const { t } = useI18n()
  const from = useHashRoute().query.get('from')
  const [filters, setFilters] = useKept('filters', UNFILTERED)
  // While the dates make no sense, the list stays what it was.
  const [listed, setListed] = useKept('listed', UNFILTERED)
  const { type, start, end } = filters
  const change = (changed: Partial<LedgerFilters>) => {
    const next = { ...filters, ...changed }
    setFilters(next)
    if (!isBackwards(next) && !isTyping(next)) setListed(next)
  }

  return (
    <Screen
      width="narrow"
      keep="page"
      header={<PageHeader title={t('资金流水')} back="/wallet" from={from} backLabel="返回钱包" />}
    >
      <section className="qc-ledgerbar" aria-label={t('按类型筛选')}>
        <FilterRow label={t('按类型筛选')}>
          {LEDGER_TYPE_FILTERS.map(({ id, label }) => (
            <Choice key={id} active={id === type} onClick={() => change({ type: id })}>
              {t(label)}
            </Choice>
          ))}
        </FilterRow>
        <div className="qc-ledgerdates">
          <DateInput
            small
            aria-label={t('开始日期')}
            value={start}
            max={end || undefined}
            onChange={start => change({ start })}
          />
          <span aria-hidden="true">–</span>
          <DateInput
            small
            aria-label={t('结束日期')}
            value={end}
            min={start || undefined}
            onChange={end => change({ end })}
          />
          {isFiltered(filters) && (
            <Button small variant="text" onClick={() => change(UNFILTERED)}>
              {t('清除筛选')}
            </Button>
          )}
        </div>
        {isBackwards(filters) && <FieldError>{t('结束日期不能早于开始日期')}</FieldError>}
      </section>
      <Ledger key={Object.values(listed).join()} filters={listed} held={isBackwards(filters)} />
    </Screen>
  )
}

const idOf = ({ id }: LedgerEntry) => id
const rowOf = (entry: LedgerEntry) => <LedgerEntryRow key={entry.id} entry={entry} from="ledger" />

function Ledger({ filters, held }: { readonly filters: LedgerFilters; readonly held: boolean }) {
  const { t } = useI18n()
  const api = useApi()
  const from = dayStartIso(filters.start)
  const to = dayEndIso(filters.end)
  const query = {
    ...(filters.type && { type: filters.type }),
    ...(from && { from }),
    ...(to && { to }),
  }
  const hasFilter = isFiltered(filters)
  return (
    <HistoryList
      label={t('流水列表')}
      cacheKey={hasFilter ? null : 'wallet.tx.first'}
      keep={Object.values(filters).join()}
      load={cursor => api.wallet.transactions({ ...query, ...(cursor && { cursor }) })}
      dependencies={[api]}
      idOf={idOf}
      row={rowOf}
      rowHeight={64}
      skeletonRows={6}
      empty={
        <StateBlock
          title={t(hasFilter ? '没有匹配的流水' : '还没有资金记录')}
          hint={t(hasFilter ? '换一个筛选条件试试' : '兑换充值码或开始对话后，这里会展示每一笔变动')}
        />
      }
      held={held}
    />
  )
}
