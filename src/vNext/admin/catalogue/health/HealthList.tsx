import { useMemo } from 'react'
import type { AdminModel, ModelHealthItem, ModelHealthReport } from '../../../core/api/types'
import { useI18n } from '../../../core/i18n/LanguageProvider'
import { DataTable, StateBlock, useNarrow } from '../../../shell/ui'
import { RowLots } from '../../../shell/ui/table/RowLots'
import { type WatchedModel, watchedModels } from './channels'
import { healthColumns } from './healthColumns'
import type { HealthView } from './healthView'
import { ModelHealthCard } from './ModelHealthCard'
import { probeOutcome } from './ProbeOutcome'
import type { ProbeState } from './useModelProbes'

/** In pixels, about: a row of the table; what a card takes of the height alone, and with others beside it. */
const ROW_HEIGHT = 80
const CARD_HEIGHT = 230
const CARD_SHARE = 80

const idOf = ({ item }: WatchedModel) => item.modelId

interface HealthListProps {
  readonly report: ModelHealthReport
  /** Of the last refresh. */
  readonly error: unknown
  readonly models: readonly AdminModel[] | undefined
  readonly view: HealthView
  readonly probes: ReadonlyMap<string, ProbeState>
  /** Left out for those who may not. */
  readonly onProbe?: ((item: ModelHealthItem) => void) | undefined
}

export function HealthList({ report, error, models, view, probes, onProbe }: HealthListProps) {
  const { t } = useI18n()
  const isNarrow = useNarrow()
  // biome-ignore lint/correctness/useExhaustiveDependencies: after a failed refresh "a minute ago" is two.
  const watched = useMemo(() => watchedModels(report, models), [report, models, error])

  if (watched.length === 0) {
    return <StateBlock title={t('货架上还没有模型')} hint={t('先在「模型与价格」上架模型')} />
  }
  if (view === 'card' || isNarrow) {
    return (
      <section className="qc-health-cards" aria-label={t('模型健康（卡片）')}>
        <RowLots
          rows={watched}
          guessedRowHeight={isNarrow ? CARD_HEIGHT : CARD_SHARE}
          draw={lot =>
            lot.map(model => (
              <ModelHealthCard
                key={idOf(model)}
                {...model}
                probe={probes.get(idOf(model))}
                onProbe={onProbe}
              />
            ))
          }
        />
      </section>
    )
  }
  return (
    <DataTable
      label={t('模型监控')}
      className="qc-health is-top"
      sticky
      rows={watched}
      idOf={idOf}
      columns={onProbe ? healthColumns.admin : healthColumns.operator}
      rowHeight={ROW_HEIGHT}
      layout={{ headProps: ({ label }) => (label ? {} : { 'aria-label': t('拨测') }) }}
      actions={
        onProbe &&
        (({ item }) => [
          {
            label: t('拨测'),
            busy: probes.get(item.modelId)?.phase === 'running',
            onSelect: () => onProbe(item),
          },
        ])
      }
      below={model => probeOutcome(probes.get(idOf(model)))}
    />
  )
}
