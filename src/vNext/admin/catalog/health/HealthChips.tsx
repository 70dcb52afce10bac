/*
 * Draws the small marks that the health table and the health cards share, so that both say the
 * same of a model. Tones and labels come from the lookup tables and from probeVerdict; the chips
 * here add the translated text and what shows on hover. Several of them draw nothing when there is
 * nothing to tell, so callers can place them without a check of their own.
 */
import type { ReactNode } from 'react'
import type { ModelHealthItem } from '../../../core/api/types'
import { useI18n } from '../../../core/i18n/LanguageProvider'
import { formatDateTime } from '../../../shell/kit/format'
import { Chip, classes } from '../../../shell/kit/ui'
import { shelfStatusChip } from '../rules/shelfStatus'
import type { ServingChannel } from './channels'
import { healthStatusChip, type ToneLabel } from './healthTables'
import { healthRelativeTime, statusChangeText } from './healthTexts'
import { probeVerdict } from './probeVerdict'

interface TitledChipProps {
  readonly tone: ToneLabel['tone']
  readonly title?: string | undefined
  readonly children: ReactNode
}

/** A chip that says more when it is pointed at. */
export function TitledChip({ tone, title, children }: TitledChipProps) {
  // The ok tone has no class of its own: the bare chip is its look.
  return (
    <span className={classes('qc-chip', tone !== 'ok' && `qc-chip-${tone}`)} title={title}>
      {children}
    </span>
  )
}

export function HealthStatusChip({ item }: { readonly item: ModelHealthItem }) {
  const { t } = useI18n()
  const { label, tone } = healthStatusChip(item.status)
  return <Chip tone={tone}>{t(label)}</Chip>
}

interface HealthShelfChipProps {
  readonly item: Pick<ModelHealthItem, 'shelfStatus' | 'lastStatusChange'>
  readonly small?: boolean
}

/** Nothing for a model that is simply there. */
export function HealthShelfChip({ item, small = false }: HealthShelfChipProps) {
  const { t } = useI18n()
  const status = shelfStatusChip(item.shelfStatus)
  if (!status) return null
  return (
    <span
      className={classes(status.chip, small && 'is-small')}
      title={item.lastStatusChange ? statusChangeText(item.lastStatusChange) : undefined}
    >
      {t(status.label)}
    </span>
  )
}

export function MaintenanceCountChip({ count }: { readonly count: number }) {
  const { t } = useI18n()
  // Written as a negation so that a count that is not a number also draws nothing.
  if (!(count > 0)) return null
  return (
    <TitledChip tone="neutral" title={t('平台维护中断单独统计，不计入模型失败或最近失败样本')}>
      {t('维护中断 {n} 次', { n: count })}
    </TitledChip>
  )
}

export function ChannelChips({ channels }: { readonly channels: readonly ServingChannel[] }) {
  const { t } = useI18n()
  // The mark for a disabled channel was cut from its name before this, so it is put back here in
  // the reader's language. The result is also the key: an enabled and a disabled channel of the
  // same name stay two chips.
  return channels.map(({ name, isDisabled, check }) => {
    const listed = isDisabled ? name + t('（已停用）') : name
    if (!check) {
      return (
        <TitledChip key={listed} tone="neutral">
          {listed}
        </TitledChip>
      )
    }
    const { label, tone } = probeVerdict(check)
    // A check without a message leaves an empty entry, which the filter drops before joining, so
    // no separator is left hanging.
    const facts = [t('自动配置检查'), healthRelativeTime(check.probedAt), check.message && t(check.message)]
    return (
      <TitledChip key={listed} tone={tone} title={facts.filter(Boolean).join(' · ')}>
        {listed} · {t(label)}
      </TitledChip>
    )
  })
}

export function LastError({ item: { lastError } }: { readonly item: ModelHealthItem }) {
  if (!lastError) return null
  return (
    <small className="qc-admin-code" title={formatDateTime(lastError.at)}>
      {lastError.code}
    </small>
  )
}
