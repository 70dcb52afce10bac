import type { UpstreamBalance } from '../../../core/api/types'
import { useI18n } from '../../../core/i18n/LanguageProvider'
import type { AsyncResourceState } from '../../../shell/kit/data/useAsyncResource'
import { Button, Skeleton } from '../../../shell/kit/ui'

/** Stands where the sources will be, or where they could not be read. */
export function BalancesUnread({ load }: { readonly load: AsyncResourceState<UpstreamBalance[]> }) {
  const { t } = useI18n()
  if (load.status !== 'error') {
    return (
      <div className="qc-upstream-wait" role="status" aria-label={t('加载中')}>
        <Skeleton height={42} narrowHeight={75} radius={10} />
        <Skeleton height={42} narrowHeight={75} radius={10} />
        <Skeleton height={42} narrowHeight={75} radius={10} />
      </div>
    )
  }
  return (
    <div className="qc-upstream-fault is-danger" role="alert">
      <span>{load.error.message}</span>
      <Button variant="ghost" small onClick={load.reload}>
        {t('重试')}
      </Button>
    </div>
  )
}
