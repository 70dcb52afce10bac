import { useI18n } from '../../../core/i18n/LanguageProvider'
import { Skeleton } from '../../../shell/kit/ui'
import { AdminLoaded, AdminPage } from '../../frame/AdminPage'
import { refusalOf } from '../../shared/refusal'
import { SearchKeyCard } from './SearchKeyCard'
import { SearchUsageCard } from './SearchUsageCard'
import { useSearchKeys } from './useSearchKeys'
import { useSearchQuotas } from './useSearchQuotas'
import './webSearch.css'

/** Who searches the web for the chat, with whose key, and how much. */
export function AdminWebSearchPage() {
  const { t } = useI18n()
  const quotas = useSearchQuotas()
  // What is left is another figure with another key.
  const keys = useSearchKeys(quotas.read.reload)
  return (
    <AdminPage title={t('联网查询')}>
      <AdminLoaded
        state={keys.read}
        errorTitle={t('联网查询配置加载失败')}
        skeleton={<Skeleton height={497} narrowHeight={975} radius={16} />}
      >
        {loaded => <SearchKeyCard config={keys.config ?? loaded} keys={keys} quotas={quotas} />}
      </AdminLoaded>
      {!refusalOf(keys.read) && <SearchUsageCard />}
    </AdminPage>
  )
}
