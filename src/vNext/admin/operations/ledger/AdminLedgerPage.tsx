import type { AdminLedgerEntry } from '../../../core/api/types'
import { useApi, useSession } from '../../../core/contexts'
import { API_ERROR_CODES, isApiError } from '../../../core/errors'
import { useI18n } from '../../../core/i18n/LanguageProvider'
import { useAsyncResource } from '../../../shell/kit/data/useAsyncResource'
import { useKept } from '../../../shell/kit/data/useKept'
import { usePagedList } from '../../../shell/kit/data/usePagedList'
import { useHashRoute } from '../../../shell/kit/routing/useHashRoute'
import { Button, StateBlock, useNarrow } from '../../../shell/kit/ui'
import { AdminPage } from '../../frame/AdminPage'
import { AdminTable } from '../../frame/AdminTable'
import { UpstreamBalanceBoard } from '../balances/UpstreamBalanceBoard'
import { LedgerToolbar } from './LedgerToolbar'
import './ledger.css'
import { LEDGER_CARD_COLUMNS, LEDGER_COLUMNS } from './ledgerColumns'
import { ledgerQuery, openedFor } from './ledgerFilter'

const idOf = ({ id }: AdminLedgerEntry) => id

/** Every movement of every user's balance; above it what is left at the suppliers. */
export function AdminLedgerPage() {
  const { t } = useI18n()
  const isNarrow = useNarrow()
  const { admin } = useApi()
  const isAdmin = useSession().user?.role === 'admin'
  const { query } = useHashRoute()
  // The address says whom to begin with; from then on the toolbar does.
  const [filter, setFilter] = useKept('filter', () => openedFor(query.get('userId') ?? ''))
  const { listed } = filter

  const load = (cursor?: string) => admin.ledger({ ...ledgerQuery(listed), cursor })
  // Another record with the same words in it is a wish to look again.
  const filters = [admin, listed]
  const first = useAsyncResource(() => load(), filters, { keepDataOnError: true })
  const list = { ...usePagedList({ first, loadPage: load, idOf, filters, keep: 'ledger' }), first }

  const user = first.data?.filterUser
  const isRefused = isApiError(first.error) && first.error.code === API_ERROR_CODES.FORBIDDEN
  const isLost = first.status === 'error' && !first.data && !isRefused

  return (
    <AdminPage title={t('账单流水')}>
      {isAdmin && <UpstreamBalanceBoard />}
      <LedgerToolbar
        filter={filter}
        onChange={setFilter}
        // Until the answer comes, the data are those of the last filter.
        user={user?.id === listed.userId ? user : undefined}
      />
      <AdminTable
        label={t(isNarrow ? '账单流水（卡片）' : '账单流水')}
        list={list}
        idOf={idOf}
        columns={LEDGER_COLUMNS}
        cardColumns={LEDGER_CARD_COLUMNS}
        sticky
        cardClass="qc-flows"
        cardLabel={t('账单流水')}
        note={t(
          '金额为对该用户钱包的净变动；进行中请求按请求时的价格版本结算（服务端保证）。调账条目的「操作人」即执行调账的管理员。',
        )}
        empty={<StateBlock title={t('没有匹配的流水')} hint={t('换一个筛选条件或搜索词试试')} />}
      />
      {isLost && listed.userId && (
        <Button
          small
          className="qc-flows-all"
          onClick={() => setFilter(now => ({ ...now, listed: { ...now.listed, userId: '' } }))}
        >
          {t('取消用户筛选，看全部流水')}
        </Button>
      )}
    </AdminPage>
  )
}
