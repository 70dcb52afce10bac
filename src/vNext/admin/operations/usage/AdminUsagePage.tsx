import { useCallback } from 'react'
import type { AdminUsageRecord } from '../../../core/api/types'
import { useApi, useSession } from '../../../core/contexts'
import { useI18n } from '../../../core/i18n/LanguageProvider'
import { usePages } from '../../../shell/kit/data/usePagedList'
import { useHashRoute } from '../../../shell/kit/routing/useHashRoute'
import { Banner, Select, StateBlock, useNarrow } from '../../../shell/kit/ui'
import { AdminPage } from '../../frame/AdminPage'
import { AdminTable } from '../../frame/AdminTable'
import { OpenRowsContext, useOpenRows } from '../../shared/openRows'
import { SearchWithButton } from '../../shared/SearchWithButton'
import { PurchaseAuditDetails } from './PurchaseAuditDetails'
import './usage.css'
import { ADMIN_USAGE_COLUMNS, OPERATOR_USAGE_COLUMNS } from './usageColumns'
import { ADMIN_USAGE_SOURCE_FILTERS, ADMIN_USAGE_STATUS_FILTERS } from './usageTexts'
import { useUsageFilter } from './useUsageFilter'

const idOf = ({ id }: AdminUsageRecord) => id

/** Every request to a model: who made it, what was charged, and, for administrators, what it cost. */
export function AdminUsagePage() {
  const { t } = useI18n()
  const isNarrow = useNarrow()
  const { admin } = useApi()
  const isAdmin = useSession().user?.role === 'admin'
  const userLabel = useHashRoute().query.get('userLabel')
  const filter = useUsageFilter()
  const { text, person, kind } = filter
  const list = usePages(
    cursor =>
      admin.usage({
        cursor,
        userId: person.userId || undefined,
        query: (!person.userId && person.query) || undefined,
        status: kind.status || undefined,
        source: kind.source || undefined,
      }),
    // Another record with the same words in it is a wish to look again.
    [admin, person, kind.status, kind.source],
    idOf,
    { keep: 'usage' },
  )

  const openRows = useOpenRows('audits')
  const openAuditOf = useCallback(
    ({ id, billingAudit }: AdminUsageRecord) =>
      isAdmin && billingAudit && openRows.ids.includes(id) && <PurchaseAuditDetails audit={billingAudit} />,
    [isAdmin, openRows],
  )

  return (
    <AdminPage title={t('使用明细')}>
      {person.userId && (
        <Banner
          action={
            <button type="button" className="is-action" onClick={filter.showAll}>
              {t('查看全部用户')}
            </button>
          }
        >
          {t('当前仅查看用户：{user}', { user: userLabel || person.userId })}
        </Banner>
      )}
      <div className="qc-toolbar qc-usages-bar">
        <SearchWithButton
          label={t('搜索用户')}
          placeholder={t('按邮箱或昵称搜索用户')}
          text={text}
          onChange={filter.setText}
          onSearch={filter.find}
        />
        <i className="qc-spacer" />
        <Select
          caption={t('状态')}
          aria-label={t('按状态筛选')}
          value={kind.status}
          options={ADMIN_USAGE_STATUS_FILTERS.map(({ value, label }) => ({ value, label: t(label) }))}
          onChange={status => filter.setKind({ status })}
        />
        <Select
          caption={t('来源')}
          aria-label={t('按来源筛选')}
          value={kind.source}
          options={ADMIN_USAGE_SOURCE_FILTERS.map(({ value, label }) => ({ value, label: t(label) }))}
          onChange={source => filter.setKind({ source })}
        />
      </div>
      <OpenRowsContext value={openRows}>
        <AdminTable
          label={t(isNarrow ? '使用明细（卡片）' : '使用明细')}
          list={list}
          idOf={idOf}
          columns={isAdmin ? ADMIN_USAGE_COLUMNS : OPERATOR_USAGE_COLUMNS}
          below={openAuditOf}
          sticky
          className="is-top"
          cardClass="qc-usages"
          cardLabel={t('使用明细')}
          note={t(
            '用户费用为服务端实际结算值；失败或取消是否扣费以本条金额为准。采购成本另列，估算不能当作供应商实际扣费或利润。',
          )}
          empty={<StateBlock title={t('没有匹配的用量记录')} hint={t('换一个筛选条件或搜索词试试')} />}
        />
      </OpenRowsContext>
    </AdminPage>
  )
}
