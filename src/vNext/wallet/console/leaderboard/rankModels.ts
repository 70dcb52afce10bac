import type { LeaderboardModel } from '../../../core/api/types'
import type { LeaderboardMetric } from './metrics'

export interface LeaderboardQuery {
  readonly metric: LeaderboardMetric
  readonly search: string
  readonly openWeightsOnly: boolean
  /** Also the weaker variants of one model. */
  readonly allTiers: boolean
}

export interface RankedModel {
  readonly model: LeaderboardModel
  readonly value: number
}

/** Best first. Models without a value are missing from this ranking alone. */
export function rankModels(models: readonly LeaderboardModel[], query: LeaderboardQuery): RankedModel[] {
  const { metric, openWeightsOnly, allTiers } = query
  const search = query.search.trim().toLowerCase()
  const rows = models.flatMap(model => {
    const value = metric.valueOf(model)
    const isWanted = (!openWeightsOnly || model.isOpenWeights) && matches(model, search)
    return value != null && isWanted ? [{ model, value }] : []
  })
  const direction = metric.lowFirst ? 1 : -1
  return (allTiers ? rows : bestOfEachTier(rows, metric)).sort((a, b) => direction * (a.value - b.value))
}

const matches = ({ name, shortName, creatorName }: LeaderboardModel, search: string): boolean =>
  [name, shortName, creatorName].some(text => text.toLowerCase().includes(search))

function bestOfEachTier(rows: readonly RankedModel[], { lowFirst }: LeaderboardMetric): RankedModel[] {
  const best = new Map<string, RankedModel>()
  for (const row of rows) {
    const key = leaderboardModelKey(row.model)
    const known = best.get(key)
    const isBetter = !known || (lowFirst ? row.value < known.value : row.value > known.value)
    if (isBetter) best.set(key, row)
  }
  return [...best.values()]
}

/** "GPT-5 (high)" and "GPT-5 (low)" of one maker are one model that thinks more or less. */
export const leaderboardModelKey = ({
  creatorSlug,
  shortName,
}: Pick<LeaderboardModel, 'creatorSlug' | 'shortName'>): string =>
  `${creatorSlug}::${shortName.replace(/\s*\([^()]*\)\s*$/, '')}`

const SHORTEST_BAR = 3

/** In per cent of the best one; null where the metric has none, as with prices. */
export function barWidth(value: number, best: number, { lowFirst }: LeaderboardMetric): number | null {
  if (lowFirst || best <= 0) return null
  return Math.max(SHORTEST_BAR, Math.round((value / best) * 100))
}
