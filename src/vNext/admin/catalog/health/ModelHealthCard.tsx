/*
 * Draws one model of the health list as a card, with the same facts that the table spreads over
 * its columns. It holds no state: the item, its channels and the catalogue entry come ready from
 * watchedModels, and a probe is started through the handler of the parent and comes back as a
 * prop. Unlike the table, the card adds a strip of the latest requests.
 */
import type { ReactNode } from 'react'
import type { ModelHealthItem } from '../../../core/api/types'
import { useI18n } from '../../../core/i18n/LanguageProvider'
import { formatCount } from '../../../shell/kit/format'
import { BusyButton } from '../../../shell/kit/ui'
import '../../../shell/kit/ui/table/recordCard.css'
import { ConditionalFallbackNote } from '../rules/ConditionalFallbackNote'
import { SupplyRiskChip } from '../rules/SupplyRiskChip'
import type { WatchedModel } from './channels'
import {
  ChannelChips,
  HealthShelfChip,
  HealthStatusChip,
  LastError,
  MaintenanceCountChip,
} from './HealthChips'
import { healthStatusChip } from './healthTables'
import { durationText, healthRelativeTime, rateText } from './healthTexts'
import { probeOutcome } from './ProbeOutcome'
import type { ProbeState } from './useModelProbes'

/**
 * The item, channels and model are spread in from a watched model, so a field added there reaches
 * the card as well.
 */
interface ModelHealthCardProps extends WatchedModel {
  readonly probe: ProbeState | undefined
  /** Left out for those who may not. */
  readonly onProbe?: ((item: ModelHealthItem) => void) | undefined
}

/**
 * The catalogue entry may be missing, and only the fallback note reads it. The button is busy just
 * while the probe runs; once it has ended, the outcome appears under the footer.
 */
export function ModelHealthCard({ item, channels, model, probe, onProbe }: ModelHealthCardProps) {
  const { t } = useI18n()
  return (
    <article className="qc-admin-card">
      <header>
        <div>
          <b title={item.modelId}>{item.displayName}</b>
          {item.upstreamModel && <small className="qc-admin-code">{item.upstreamModel}</small>}
        </div>
        <HealthStatusChip item={item} />
      </header>
      <div className="qc-admin-tags">
        <HealthShelfChip item={item} small />
        <SupplyRiskChip m={item} small />
        <MaintenanceCountChip count={item.maintenanceCount} />
        <ChannelChips channels={channels} />
      </div>
      <ConditionalFallbackNote fallback={model?.conditionalFallback} />
      <dl className="qc-health-figures">
        <Figure label="成功率" tone={healthStatusChip(item.status).tone}>
          {rateText(item)}
        </Figure>
        <Figure label="平均耗时">{durationText(item.avgDurationMs)}</Figure>
        <Figure label="已结算请求">{formatCount(item.settled)}</Figure>
      </dl>
      <RecentRequests recent={item.recent} />
      <footer>
        <span>
          {t('{label}：{value}', { label: t('最后请求'), value: healthRelativeTime(item.lastRequestAt) })}
          <LastError item={item} />
        </span>
        {onProbe && (
          <BusyButton small variant="ghost" busy={probe?.phase === 'running'} onClick={() => onProbe(item)}>
            {t('拨测')}
          </BusyButton>
        )}
      </footer>
      {probeOutcome(probe)}
    </article>
  )
}

interface FigureProps {
  /** A text key. */
  readonly label: string
  /**
   * Ends up in a class name, as in is-danger; without it the figure has no class at all.
   */
  readonly tone?: string
  readonly children: ReactNode
}

/**
 * Translates the label itself, so callers pass the key and not the finished text. The children are
 * drawn as they come.
 */
function Figure({ label, tone, children }: FigureProps) {
  const { t } = useI18n()
  return (
    <div>
      <dt>{t(label)}</dt>
      <dd className={tone && `is-${tone}`}>{children}</dd>
    </div>
  )
}

/**
 * Draws one mark per request, in the order of the array. The label promises old to new, so the
 * array has to arrive with the oldest first. To a screen reader the strip is a single image with
 * that label.
 */
function RecentRequests({ recent }: Pick<ModelHealthItem, 'recent'>) {
  const { t } = useI18n()
  // An empty strip would look like a fault in the layout, so a sentence takes its place.
  if (recent.length === 0) return <p className="qc-health-quiet">{t('窗口内没有已结算请求')}</p>
  // Looked up once here instead of again for every mark.
  const [succeeded, failed] = [t('成功'), t('失败')]
  return (
    <div className="qc-health-strip" role="img" aria-label={t('最近请求（旧→新）')}>
      {recent.map(({ ok, durationMs }, index) => (
        <i
          // biome-ignore lint/suspicious/noArrayIndexKey: a request is its place in the row
          key={index}
          className={ok ? undefined : 'is-bad'}
          title={`${ok ? succeeded : failed} · ${durationText(durationMs)}`}
        />
      ))}
    </div>
  )
}
