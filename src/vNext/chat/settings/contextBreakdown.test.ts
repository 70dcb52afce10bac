/*
 * Checks which parts the breakdown keeps, their order and their rounding.
 */
import { expect, it } from 'vitest'
import { contextBreakdown } from './contextBreakdown'

it('lists what fills the context, largest first, and nothing that is empty or unknown', () => {
  // The -5 must not reduce the total either: 300 of 400 gives 75.
  const counts = { textTokens: 100, mediaTokens: 300, summaryTokens: 0, personaTokens: -5 }
  expect(contextBreakdown(counts)).toEqual([
    { key: 'media', tokens: 300, pct: 75 },
    { key: 'messages', tokens: 100, pct: 25 },
  ])
  // Three equal parts show 33.3 each, so the percentages may add up to 99.9.
  expect(
    contextBreakdown({ ...counts, mediaTokens: 100, platformTokens: 100 }).map(({ pct }) => pct),
  ).toEqual([33.3, 33.3, 33.3])
})
