/*
 * Keeps the choices for the leaderboard in one view object and draws the list that results. The
 * controls read view itself and answer at once; the list is made from a deferred copy and may
 * trail behind for a moment. rankModels supplies the entries with their values, and the bars are
 * measured against the first of them. Which entry is open is separate state, so a new metric or
 * filter does not close it.
 */
import { type ReactNode, useCallback, useDeferredValue, useMemo, useState } from 'react'
import type { LeaderboardModel } from '../../../core/api/types'
import { useI18n } from '../../../core/i18n/LanguageProvider'
import { Button, Checkbox, SearchInput, StateBlock } from '../../../shell/kit/ui'
import { LeaderboardEntry } from './LeaderboardEntry'
import { MetricChoice } from './MetricChoice'
import { LEADERBOARD_METRICS, type LeaderboardMetric, type MetricId } from './metrics'
import { barWidth, rankModels } from './rankModels'

const LEADERBOARD_PAGE_SIZE = 100

/**
 * A MetricId always finds its metric; the fallback is there because the type of find includes
 * undefined.
 */
const metricOf = (id: MetricId): LeaderboardMetric =>
  LEADERBOARD_METRICS.find(metric => metric.id === id) ?? LEADERBOARD_METRICS[0]

interface RankingProps {
  readonly models: readonly LeaderboardModel[]
  /** Above the choices: how old the figures are. */
  readonly children: ReactNode
}

export function Ranking({ models, children }: RankingProps) {
  const { t } = useI18n()
  // The cast widens the id from the literal 'intelligence', without which the state's type would
  // accept no other metric.
  const [view, setView] = useState({
    metricId: LEADERBOARD_METRICS[0].id as MetricId,
    search: '',
    openWeightsOnly: false,
    allTiers: false,
    showsAll: false,
  })
  // A change of what is ranked starts with the short list again.
  const change = (changed: Partial<typeof view>) => setView({ ...view, showsAll: false, ...changed })

  // Typing goes before a long list.
  const shown = useDeferredValue(view)
  // Read from the deferred copy, so that values are written in the format of the metric they were
  // ranked by. With view.metricId here, a score could briefly appear as a price.
  const metric = metricOf(shown.metricId)
  const ranked = useMemo(() => rankModels(models, { ...shown, metric }), [models, shown, metric])
  // Of 250 models the first 100 are drawn and the button below offers all 250. With exactly 100
  // both lengths agree and there is no button.
  const entries = shown.showsAll ? ranked : ranked.slice(0, LEADERBOARD_PAGE_SIZE)
  // 0 stands in when nothing matches, in which case no bar is drawn either.
  const best = ranked[0]?.value ?? 0

  const [openSlug, setOpenSlug] = useState<string | null>(null)
  // The updater gets the current slug, so the callback needs no dependencies and the memoized
  // entries are not redrawn because of it. One entry is open at a time, and a second click closes
  // it.
  const toggle = useCallback((slug: string) => setOpenSlug(open => (open === slug ? null : slug)), [])

  return (
    <>
      <div className="qc-lead-head">
        {children}
        <MetricChoice value={view.metricId} onChange={metricId => change({ metricId })} />
        <p className="qc-hint">{t(metricOf(view.metricId).hint)}</p>
        <div className="qc-lead-tools">
          <SearchInput
            label={t('搜模型或厂商')}
            value={view.search}
            onChange={search => change({ search })}
          />
          <Checkbox checked={view.openWeightsOnly} onChange={openWeightsOnly => change({ openWeightsOnly })}>
            {t('只看开源')}
          </Checkbox>
          <Checkbox checked={view.allTiers} onChange={allTiers => change({ allTiers })}>
            {t('全部档位')}
          </Checkbox>
        </div>
      </div>
      <section className="qc-card is-flush" aria-label={t('模型排行榜')}>
        {entries.length === 0 && <StateBlock title={t('没有匹配的模型')} />}
        <ol className="qc-lead">
          {entries.map(({ model, value }, index) => (
            <LeaderboardEntry
              key={model.slug}
              rank={index + 1}
              model={model}
              value={metric.format(value)}
              isEstimated={metric.id === 'intelligence' && model.intelligenceIndexIsEstimated}
              bar={barWidth(value, best, metric)}
              isOpen={openSlug === model.slug}
              onToggle={toggle}
            />
          ))}
        </ol>
      </section>
      {entries.length < ranked.length && (
        <Button className="qc-lead-all" small onClick={() => change({ showsAll: true })}>
          {t('显示全部 {n} 个模型', { n: ranked.length })}
        </Button>
      )}
    </>
  )
}
