import { useI18n } from '../../../core/i18n/LanguageProvider'
import { Skeleton } from '../../../shell/kit/ui'

/** The shape of the home while its figures are on their way. */
export function AdminHomeSkeleton() {
  const { t } = useI18n()
  return (
    <div className="qc-home-skeleton" role="status" aria-label={t('加载中')}>
      <div className="qc-home-figures">
        {['a', 'b', 'c', 'd', 'e', 'f'].map(place => (
          <Skeleton key={place} height={92} radius={16} />
        ))}
      </div>
      <div className="qc-home-pair">
        <Skeleton height={240} radius={16} />
        <Skeleton height={240} radius={16} />
      </div>
      <Skeleton height={220} radius={16} />
    </div>
  )
}
