import { useApi } from '../../../core/contexts'
import { API_ERROR_CODES, type ApiError, isApiError } from '../../../core/errors'
import { useI18n } from '../../../core/i18n/LanguageProvider'
import { useAsyncResource } from '../../../shell/kit/data/useAsyncResource'
import { useKept } from '../../../shell/kit/data/useKept'
import { TabLine } from '../../../shell/kit/ui'
import { AdminNoAccess, AdminPage } from '../../frame/AdminPage'
import { RoleplayLibrary } from './library/RoleplayLibrary'
import { RoleplayOpsBoard } from './ops/RoleplayOpsBoard'
import { RoleplayReviewDesk } from './review/RoleplayReviewDesk'
import './roleplay.css'
import { RoleplayConfigBoard } from './settings/RoleplayConfigBoard'

const TABS = [
  { value: 'ops', label: '运营台' },
  { value: 'library', label: '内容库' },
  { value: 'review', label: '复核台' },
  { value: 'config', label: '配置' },
] as const

type RoleplayTab = (typeof TABS)[number]['value']

const FIRST_VISIT: { readonly tab: RoleplayTab; readonly visit: number } = { tab: 'ops', visit: 0 }

/** The role-play halls from behind: figures and gates, their cards, what users want published, the settings. */
export function AdminRoleplayPage() {
  const { t } = useI18n()
  const api = useApi()
  const [{ tab, visit }, setView] = useKept('tab', FIRST_VISIT)
  // Anew with every tab: the figures and the count of waiting requests are those of the moment.
  const overview = useAsyncResource(() => api.admin.roleplayOverview(), [api, tab])
  // A tab that is opened anew begins afresh; one that the user comes back to is as it was left.
  const open = (tab: RoleplayTab) => setView(now => (now.tab === tab ? now : { tab, visit: now.visit + 1 }))
  const keep = `${tab} ${visit}`

  const title = t('角色扮演')
  const refusal = refusalOf(overview.error)
  if (refusal) {
    return (
      <AdminPage title={title}>
        <AdminNoAccess error={refusal} />
      </AdminPage>
    )
  }
  const waiting = overview.data?.pendingRequests ?? 0
  return (
    <AdminPage title={title}>
      <TabLine
        className="qc-rp-tabs"
        label={title}
        options={TABS.map(({ value, label }) => ({
          value,
          label: t(label),
          mark: value === 'review' && waiting > 0 && <span className="qc-count">{waiting}</span>,
        }))}
        value={tab}
        onChange={open}
      />
      {tab === 'ops' && <RoleplayOpsBoard overview={overview} onGoReview={() => open('review')} />}
      {tab === 'library' && <RoleplayLibrary key={visit} keep={keep} />}
      {tab === 'review' && <RoleplayReviewDesk key={visit} keep={keep} onSettled={overview.reload} />}
      {tab === 'config' && <RoleplayConfigBoard />}
    </AdminPage>
  )
}

/** Refused by its code, or by the status alone. */
const refusalOf = (error: unknown): ApiError | null =>
  isApiError(error) && (error.code === API_ERROR_CODES.FORBIDDEN || error.status === 403) ? error : null
