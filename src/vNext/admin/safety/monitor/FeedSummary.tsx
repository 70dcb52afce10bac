import type { ModerationKind, ModerationSummary } from '../../../core/api/types'
import { useI18n } from '../../../core/i18n/LanguageProvider'
import { formatGroupedNumber } from '../../../shell/kit/format'
import './feedSummary.css'
import { MODERATION_KIND_LABELS } from './moderationTables'

const COUNTED_KINDS: readonly ModerationKind[] = ['chat', 'imggen', 'image_edit', 'video']

/** What the filter decided within a day. */
export function FeedSummary({ summary }: { readonly summary: ModerationSummary }) {
  const { t } = useI18n()
  const { total, flagged, blocked, byKind } = summary
  return (
    <div className="qc-feed-sum">
      <span>
        {t('24 小时总量')} <b>{formatGroupedNumber(total)}</b>
      </span>
      <span className={flagged > 0 ? 'is-warn' : undefined}>
        {t('标记（放行）')} <b>{formatGroupedNumber(flagged)}</b>
      </span>
      <span className={blocked > 0 ? 'is-danger' : undefined}>
        {t('拦截')} <b>{formatGroupedNumber(blocked)}</b>
      </span>
      <div>
        <span>{t('分渠道')}</span>
        {COUNTED_KINDS.map(kind => (
          <span key={kind}>
            {t(MODERATION_KIND_LABELS[kind])} <b>{formatGroupedNumber(byKind[kind])}</b>
          </span>
        ))}
      </div>
    </div>
  )
}
