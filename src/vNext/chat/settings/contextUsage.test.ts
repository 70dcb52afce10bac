/*
 * Checks the shares, their limits and the choice of warning.
 */
import { expect, it } from 'vitest'
import { contextUsage } from './contextUsage'

/**
 * The persona adds 100 to whatever is passed in.
 */
const stats = (tokens: number) => ({
  count: 1,
  tokens,
  messageCount: 1,
  hasSummary: false,
  textTokens: tokens,
  mediaTokens: 0,
  summaryTokens: 0,
  personaTokens: 100,
})

it('divides the window between what stands and what is being written', () => {
  expect(contextUsage(stats(300), 100, 200, 1000)).toEqual({
    used: 500,
    withDraft: 700,
    usedShare: 0.5,
    draftShare: 0.2,
    totalShare: 0.7,
    warning: null,
  })
  // With 800 of 1000 used, a draft of 900 gets the remaining 0.2, compared loosely because of
  // floating point.
  expect(contextUsage(stats(700), 0, 900, 1000)).toMatchObject({
    draftShare: expect.closeTo(0.2),
    totalShare: 1,
  })
})

// "full" wins over "heavy" when both apply, and a window of 0 is never full.
it.each([
  [90_000, 0, 'heavy'],
  [90_000, 400_000, 'heavy'],
  [90_000, 100_000, 'full'],
  [900, 1000, 'full'],
  [900, 0, null],
])('warns of %i tokens in a window of %i: %s', (tokens, window, warning) => {
  expect(contextUsage(stats(tokens), 0, 0, window).warning).toBe(warning)
})
