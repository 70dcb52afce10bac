import { useApi, useSession } from '../../../core/contexts'
import { useI18n } from '../../../core/i18n/LanguageProvider'
import { useAsyncResource } from '../../../shell/kit/data/useAsyncResource'
import { useNow } from '../../../shell/kit/data/useNow'
import { useReturn } from '../../../shell/kit/data/useReturn'
import { formatDate, startOfToday } from '../../../shell/kit/format'
import { AdminLoaded, AdminPage } from '../../frame/AdminPage'
import { AdminHomeOverview } from './AdminHomeOverview'
import { AdminHomeSkeleton } from './AdminHomeSkeleton'
import { loadAdminHome } from './loadAdminHome'
import './home.css'

/** How the last 24 hours went, what needs a hand, and the ways to everything else. */
export function AdminHomePage() {
  const { t } = useI18n()
  const { admin } = useApi()
  const isAdmin = useSession().user?.role === 'admin'
  const home = useAsyncResource(() => loadAdminHome(admin, isAdmin), [admin, isAdmin], {
    keepDataOnError: true,
  })
  // It stands open on a desk for days.
  useReturn(home.reload)
  const today = formatDate(new Date(useNow(60_000, startOfToday)).toISOString())
  return (
    <AdminPage
      title={t('经营总览')}
      actions={
        <time className="qc-home-date" dateTime={today}>
          {today}
        </time>
      }
    >
      <AdminLoaded state={home} skeleton={<AdminHomeSkeleton />} errorTitle={t('总览加载失败')}>
        {data => (
          <AdminHomeOverview home={data} isReloading={home.status === 'loading'} onReload={home.reload} />
        )}
      </AdminLoaded>
    </AdminPage>
  )
}
