/*
 * Shows what a finished probe found, under the card or table row of its model. A probe that failed
 * as a whole gives its error message alone; otherwise there is one chip per checked channel,
 * judged by probeVerdict, after a note on the disabled channels that were skipped.
 */
import { CornerDownRight } from 'lucide-react'
import type { ReactNode } from 'react'
import { useI18n } from '../../../core/i18n/LanguageProvider'
import { FieldError } from '../../../shell/kit/ui'
import { TitledChip } from './HealthChips'
import { probeVerdict } from './probeVerdict'
import { NO_CHANNELS_TEXT, type ProbeState } from './useModelProbes'

/** What a probe has shown, for the place under its model; nothing while there is none. */
export const probeOutcome = (probe: ProbeState | undefined): ReactNode =>
  probe && probe.phase !== 'running' ? <ProbeOutcome probe={probe} /> : null

/**
 * The type leaves out the running phase, so past the failed case the compiler knows that there is
 * a result.
 */
function ProbeOutcome({ probe }: { readonly probe: Exclude<ProbeState, { phase: 'running' }> }) {
  const { t } = useI18n()
  if (probe.phase === 'failed') return <FieldError>{probe.message}</FieldError>
  // No items and some skipped can come together: with two disabled channels and no other, both the
  // notice and the count of 2 appear.
  const { skippedDisabled, items } = probe.result
  return (
    <section className="qc-probe" aria-label={t('拨测结果')}>
      <CornerDownRight size={14} className="qc-icon" />
      <span>{t('拨测结果')}</span>
      <div className="qc-admin-tags">
        {items.length === 0 && <span>{t(NO_CHANNELS_TEXT)}</span>}
        {skippedDisabled > 0 && (
          <TitledChip tone="neutral" title={t('停用渠道不参与拨测，不产生费用')}>
            {t('跳过 {n} 条停用渠道', { n: skippedDisabled })}
          </TitledChip>
        )}
        {items.map(check => {
          const { label, tone } = probeVerdict(check)
          return (
            <TitledChip
              key={check.channelId}
              tone={tone}
              title={check.message ? t(check.message) : undefined}
            >
              {check.channelName}
              {!check.enabled && t('（已停用）')} · {t(label)}
            </TitledChip>
          )
        })}
      </div>
    </section>
  )
}
