import { useI18n } from '../../../core/i18n/LanguageProvider'
import './skeletonRows.css'
import { Skeleton } from './status'

interface SkeletonRowsProps {
  readonly count: number
  readonly height: number
  readonly narrowHeight?: number
  readonly radius: number
  /** Instead of one below the other with a margin around them. */
  readonly className?: string
}

/** What is on its way, in the shape of its rows. */
export function SkeletonRows({ count, className = 'qc-skeleton-rows', ...row }: SkeletonRowsProps) {
  const { t } = useI18n()
  return (
    <div className={className} role="status" aria-label={t('加载中')}>
      {Array.from({ length: count }, (_, index) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: they are all the same
        <Skeleton key={index} {...row} />
      ))}
    </div>
  )
}
