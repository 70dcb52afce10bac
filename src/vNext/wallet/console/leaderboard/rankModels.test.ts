/*
 * Checks the leaderboard's ranking, the grouping of tiers, the bar widths and the formatting of
 * figures. The ranking cases share one list of four models, and each case overrides part of a
 * default query, then compares slugs in order. The key, bar and format cases call their helpers
 * directly with hand-picked edge values.
 */
import { describe, expect, it } from 'vitest'
import type { LeaderboardModel } from '../../../core/api/types'
import { countryFlagEmoji, formatContextTokens, formatUsd, LEADERBOARD_METRICS } from './metrics'
import { barWidth, type LeaderboardQuery, leaderboardModelKey, rankModels } from './rankModels'

/**
 * Picked by position, first and fourth, so a reordered metric list changes what these tests
 * measure.
 */
const [INTELLIGENCE, , , PRICE] = LEADERBOARD_METRICS

const model = (shortName: string, vary: Partial<LeaderboardModel> = {}): LeaderboardModel => ({
  ...{ slug: shortName, name: shortName, shortName, creatorName: 'OpenAI', creatorSlug: 'openai' },
  ...{ creatorCountry: 'us', releaseDate: '2026-07-09', isReasoning: true, isOpenWeights: false },
  ...{ intelligenceIndexIsEstimated: false, intelligenceIndex: 50, codingIndex: null, agenticIndex: null },
  ...{ priceInputUsdPer1m: null, priceOutputUsdPer1m: null, priceBlendedUsdPer1m: 5 },
  ...{ outputTokensPerSecond: null, timeToFirstAnswerSeconds: null, contextWindowTokens: null },
  ...vary,
})

/**
 * 'Newest' has no intelligence index, so it is missing from that ranking, yet leads the price one
 * with 0.2. The two GPT-5 rows share one key and compete for one place.
 */
const MODELS = [
  model('GPT-5 (low)', { intelligenceIndex: 40, priceBlendedUsdPer1m: 1 }),
  model('GPT-5 (high)', { intelligenceIndex: 60, priceBlendedUsdPer1m: 9 }),
  model('Kimi', { creatorSlug: 'kimi', creatorName: 'Moonshot', isOpenWeights: true, intelligenceIndex: 40 }),
  model('Newest', { intelligenceIndex: null, priceBlendedUsdPer1m: 0.2 }),
]
const rank = (query: Partial<LeaderboardQuery>) =>
  rankModels(MODELS, {
    ...{ metric: INTELLIGENCE, search: '', openWeightsOnly: false, allTiers: false },
    ...query,
  }).map(({ model }) => model.slug)

describe('ranking', () => {
  // With all tiers, 'GPT-5 (low)' and 'Kimi' tie at 40 and keep the order of the list, because the
  // sort is stable. By price the GPT-5 place goes to the low tier, 1 against 9.
  it.each<[string, Partial<LeaderboardQuery>, string[]]>([
    ['the best tier of each model', {}, ['GPT-5 (high)', 'Kimi']],
    ['every tier, equal ones as they came', { allTiers: true }, ['GPT-5 (high)', 'GPT-5 (low)', 'Kimi']],
    ['the cheapest tier, cheapest first', { metric: PRICE }, ['Newest', 'GPT-5 (low)', 'Kimi']],
    ['open weights', { openWeightsOnly: true }, ['Kimi']],
    ['a maker', { search: ' MOONSHOT ' }, ['Kimi']],
  ])('shows %s', (_, query, slugs) => expect(rank(query)).toEqual(slugs))

  it('takes one trailing bracket from a name, and never joins makers', () => {
    const keys = ['GPT-5 (mini) (high)', 'GPT-5 (mini)'].map(name => leaderboardModelKey(model(name)))
    expect(keys).toEqual(['openai::GPT-5 (mini)', 'openai::GPT-5'])
    expect(leaderboardModelKey(model('GPT-5', { creatorSlug: 'other' }))).toBe('other::GPT-5')
  })

  it('draws no bar too short to see, and none for prices or a best value of 0', () => {
    // 0.1 of 60 rounds to 0 per cent and is raised to the shortest bar, 3.
    expect([barWidth(60, 60, INTELLIGENCE), barWidth(0.1, 60, INTELLIGENCE)]).toEqual([100, 3])
    expect([barWidth(1, 9, PRICE), barWidth(0, 0, INTELLIGENCE)]).toEqual([null, null])
  })
})

it('writes figures and flags as readers know them', () => {
  // 999_999 stays in thousands as '1000K', and a missing figure becomes a dash.
  expect([1_000_000, 1_048_576, 128_000, 999_999, 800, null].map(formatContextTokens)).toEqual(
    ['1M', '1.0M', '128K', '1000K', '800'].concat('—'),
  )
  expect([0.15, 2.5, null].map(formatUsd)).toEqual(['$0.150', '$2.50', '—'])
  expect(['us', 'US', 'USA', '', null].map(countryFlagEmoji)).toEqual(['🇺🇸', '🇺🇸', '', '', ''])
})
