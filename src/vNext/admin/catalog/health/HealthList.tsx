/*
 * Lists the models of a health report, as a table or as cards, with a note on what the figures
 * mean. The report and the catalogue are joined into watched models once, and whichever list is
 * chosen gets the same rows, probes and probe handler. Cards are used when the reader chose them
 * or when the screen is narrow. While another report is awaited the old rows stay in place and are
 * only marked as waiting.
 */
import { useMemo } from 'react'
import type { AdminModel, ModelHealthItem, ModelHealthReport } from '../../../core/api/types'
import { useI18n } from '../../../core/i18n/LanguageProvider'
import { classes, DataTable, StateBlock, useNarrow } from '../../../shell/kit/ui'
import { RowLots } from '../../../shell/kit/ui/table/RowLots'
import { type WatchedModel, watchedModels } from './channels'
import { healthColumns } from './healthColumns'
import type { HealthView } from './healthView'
import { ModelHealthCard } from './ModelHealthCard'
import { probeOutcome } from './ProbeOutcome'
import type { ProbeState } from './useModelProbes'

/** In pixels, about: a row of the table; what a card takes of the height alone, and with others beside it. */
const ROW_HEIGHT = 80
/**
 * With cards side by side the height is shared: 230 over three is about 77, hence the 80 below.
 */
const CARD_HEIGHT = 230
const CARD_SHARE = 80

/** Two or three stand side by side: other lots would leave holes. */
const CARDS_PER_LOT = 6

/**
 * The model's id ties a row to its probe, since the map of probes is keyed by it; it also serves
 * as the React key of a card.
 */
const idOf = ({ item }: WatchedModel) => item.modelId
/**
 * The line break keeps the end of one name from running into the start of the other.
 */
const wordsOf = ({ item }: WatchedModel) => `${item.displayName}\n${item.upstreamModel}`

interface HealthListProps {
  readonly report: ModelHealthReport
  /** Another report will take its place. */
  readonly isAwaiting: boolean
  /** Changes as time goes by. */
  readonly now: number
  readonly models: readonly AdminModel[] | undefined
  readonly view: HealthView
  readonly probes: ReadonlyMap<string, ProbeState>
  /** Left out for those who may not. */
  readonly onProbe?: ((item: ModelHealthItem) => void) | undefined
}

export function HealthList({ report, isAwaiting, now, models, view, probes, onProbe }: HealthListProps) {
  const { t } = useI18n()
  const isNarrow = useNarrow()
  // biome-ignore lint/correctness/useExhaustiveDependencies: after a minute "a minute ago" is two.
  const watched = useMemo(() => watchedModels(report, models), [report, models, now])
  // An empty list never counts as cards, so its notice is drawn without the card class, even on a
  // narrow screen.
  const isCards = watched.length > 0 && (view === 'card' || isNarrow)
  // Both take the same props, so they can stand in for each other; switching between them mounts
  // the new one afresh.
  const List = isCards ? HealthCards : HealthTable

  return (
    <section className={classes('qc-card is-flush qc-admin-list', isCards && 'qc-health-cards')}>
      {watched.length === 0 ? (
        <StateBlock title={t('货架上还没有模型')} hint={t('先在「模型与价格」上架模型')} />
      ) : (
        <List watched={watched} isAwaiting={isAwaiting} probes={probes} onProbe={onProbe} />
      )}
      <p className="qc-admin-note">
        {t(
          '成功率来自窗口内真实用户请求。自动检查与媒体手动检查只验证配置，不产生生成费，也不证明能正常出图/出片；文字手动拨测会实际调用上游，提交前说明费用。',
        )}
      </p>
    </section>
  )
}

interface ListProps extends Pick<HealthListProps, 'isAwaiting' | 'probes' | 'onProbe'> {
  readonly watched: readonly WatchedModel[]
}

/**
 * Draws the cards in lots, with a guessed height for each that depends on the width: on a narrow
 * screen a card has the whole row to itself. Each card looks up its own probe, which is undefined
 * until one was started.
 */
function HealthCards({ watched, isAwaiting, probes, onProbe }: ListProps) {
  const { t } = useI18n()
  const isNarrow = useNarrow()
  return (
    <section
      className={isAwaiting ? 'is-awaiting' : undefined}
      aria-label={t('模型健康（卡片）')}
      aria-busy={isAwaiting || undefined}
    >
      <RowLots
        rows={watched}
        lotSize={CARDS_PER_LOT}
        wordsOf={wordsOf}
        guessedRowHeight={isNarrow ? CARD_HEIGHT : CARD_SHARE}
        draw={lot =>
          lot.map(model => (
            <ModelHealthCard key={idOf(model)} {...model} probe={probes.get(idOf(model))} onProbe={onProbe} />
          ))
        }
      />
    </section>
  )
}

/**
 * The presence of onProbe decides two things that must agree: the column set with a place for the
 * action, and the action itself. The outcome of a probe goes below its row.
 */
function HealthTable({ watched, isAwaiting, probes, onProbe }: ListProps) {
  const { t } = useI18n()
  return (
    <DataTable
      label={t('模型监控')}
      className="qc-health is-top"
      sticky
      rows={watched}
      isAwaiting={isAwaiting}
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
            // The whole item is handed over, not just its id.
            onSelect: () => onProbe(item),
          },
        ])
      }
      below={model => probeOutcome(probes.get(idOf(model)))}
    />
  )
}
