import type { Anomaly } from '../../../core/api/types'
import { useApi } from '../../../core/contexts'
import { useI18n } from '../../../core/i18n/LanguageProvider'
import { usePages } from '../../../shell/kit/data/usePagedList'
import { Select, StateBlock, useNarrow } from '../../../shell/kit/ui'
import { AdminPage } from '../../frame/AdminPage'
import { AdminTable } from '../../frame/AdminTable'
import { SearchWithButton } from '../../shared/SearchWithButton'
import './anomalies.css'
import { ANOMALY_CARD_COLUMNS, ANOMALY_COLUMNS } from './anomalyColumns'
import { CopiedRequestContext } from './CopyRequestId'
import { ANOMALY_SOURCE_OPTIONS, useAnomalyFilter } from './useAnomalyFilter'
import { useCopiedRequest } from './useCopiedRequest'

const idOf = ({ id }: Anomaly) => id

/** Requests that failed at the supplier: whose, to which model, and the id by which a complaint finds them. */
export function AdminAnomaliesPage() {
  const { t } = useI18n()
  const isNarrow = useNarrow()
  const { admin } = useApi()
  const { text, query, source, ...filter } = useAnomalyFilter()
  const copied = useCopiedRequest()
  const list = usePages(
    cursor => admin.anomalies({ cursor, source: source || undefined, query: query || undefined }),
    [admin, source, query],
    idOf,
    { keep: 'anomalies' },
  )

  return (
    <AdminPage title={t('异常请求')}>
      <div className="qc-toolbar qc-anomalies-bar">
        <SearchWithButton
          label={t('搜索用户')}
          placeholder={t('按邮箱、昵称或会员编号搜索用户')}
          text={text}
          onChange={filter.setText}
          onSearch={filter.find}
        />
        <i className="qc-spacer" />
        <Select
          caption={t('来源')}
          aria-label={t('按来源筛选')}
          value={source}
          options={ANOMALY_SOURCE_OPTIONS.map(({ value, label }) => ({ value, label: t(label) }))}
          onChange={filter.setSource}
        />
      </div>
      <CopiedRequestContext value={copied}>
        <AdminTable
          label={t(isNarrow ? '异常请求（卡片）' : '异常请求列表')}
          list={list}
          idOf={idOf}
          columns={ANOMALY_COLUMNS}
          cardColumns={ANOMALY_CARD_COLUMNS}
          sticky
          className="is-top"
          rowHeight={78}
          cardClass="qc-anomalies"
          cardLabel={t('异常请求列表')}
          note={t('上游失败不扣费；失败记录自 2026-07-16 起入库，此前的失败未留痕。')}
          empty={<StateBlock title={t('暂无异常请求')} hint={t('上游失败的请求会出现在这里')} />}
        />
      </CopiedRequestContext>
    </AdminPage>
  )
}
