import { useApi, useSession } from '../../../core/contexts'
import { useI18n } from '../../../core/i18n/LanguageProvider'
import { useAsyncResource } from '../../../shell/kit/data/useAsyncResource'
import { routeHref } from '../../../shell/kit/routing/route'
import { buttonClass, Card, useNarrow } from '../../../shell/kit/ui'
import { ADMIN_HOME_ENTRY_GROUPS } from './homeEntries'
import './entryCard.css'

const REVIEW_HOURS = 24
const MAX_SHOWN_COUNT = 99

/** The ways to the other pages: rows of buttons, on phones a grid of tiles on top of everything. */
export function AdminEntryCard() {
  const { t } = useI18n()
  const isNarrow = useNarrow()
  const isAdmin = useSession().user?.role === 'admin'
  const reviewCount = useReviewCount(isAdmin)
  const groups = ADMIN_HOME_ENTRY_GROUPS.map(({ label, entries }) => ({
    label,
    entries: entries.filter(({ adminOnly }) => isAdmin || !adminOnly),
  })).filter(({ entries }) => entries.length > 0)

  return (
    <Card title={!isNarrow && t('管理入口')} className="qc-entries" aria-label={t('管理入口')}>
      {groups.map(({ label, entries }) => (
        <section key={label}>
          <h3>{t(label)}</h3>
          <div>
            {entries.map(({ path, label, icon: Icon }) => (
              <a
                key={path}
                className={isNarrow ? undefined : buttonClass({ small: true })}
                href={routeHref(path)}
              >
                <Icon size={isNarrow ? 22 : 15} className="qc-icon" />
                {t(label)}
                {isNarrow && path === '/admin/content-monitor' && <ReviewBadge count={reviewCount} />}
              </a>
            ))}
          </div>
        </section>
      ))}
    </Card>
  )
}

/** How many messages of the last day wait for a look; 0 where that is not known. */
function useReviewCount(isAdmin: boolean): number {
  const { admin } = useApi()
  const { data } = useAsyncResource(
    async () => (isAdmin ? admin.moderationSummary(REVIEW_HOURS) : null),
    [admin, isAdmin],
  )
  return data ? data.flagged + data.blocked : 0
}

function ReviewBadge({ count }: { readonly count: number }) {
  const { t } = useI18n()
  if (count === 0) return null
  const text = count > MAX_SHOWN_COUNT ? `${MAX_SHOWN_COUNT}+` : count
  return (
    <span className="qc-count" role="img" aria-label={t('24 小时内 {n} 条待复核', { n: text })}>
      {text}
    </span>
  )
}
