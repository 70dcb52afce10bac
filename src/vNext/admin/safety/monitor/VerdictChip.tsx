import { Ban } from 'lucide-react'
import type { ModerationAction } from '../../../core/api/types'
import { useI18n } from '../../../core/i18n/LanguageProvider'
import { Chip } from '../../../shell/kit/ui'

/** What the filter did with a request. */
export function VerdictChip({ action }: { readonly action: ModerationAction }) {
  const { t } = useI18n()
  if (action === 'flag') return <Chip tone="warn">{t('标记')}</Chip>
  if (action !== 'block') return <Chip tone="neutral">{t('通过')}</Chip>
  return (
    <Chip tone="danger">
      <Ban size={12} className="qc-icon" />
      {t('已拦截')}
    </Chip>
  )
}
