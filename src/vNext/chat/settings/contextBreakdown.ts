/**
 * Turns token counts into the shares of a whole, for display. Parts that are zero, negative or
 * unknown drop out before the total is taken, so they neither appear nor distort the percentages.
 */
export type ContextPart = 'messages' | 'media' | 'summary' | 'persona' | 'platform'

export interface ContextTokens {
  readonly textTokens: number
  readonly mediaTokens: number
  readonly summaryTokens: number
  readonly personaTokens: number
  /** Unknown until the platform's count has been loaded. */
  readonly platformTokens?: number | undefined
}

export interface ContextShare {
  readonly key: ContextPart
  readonly tokens: number
  /** Of all parts, with one decimal. */
  readonly pct: number
}

/** What fills the context, largest first. */
export function contextBreakdown(counts: ContextTokens): ContextShare[] {
  const parts: [ContextPart, number][] = [
    ['messages', counts.textTokens],
    ['media', counts.mediaTokens],
    ['summary', counts.summaryTokens],
    ['persona', counts.personaTokens],
    ['platform', counts.platformTokens ?? 0],
  ]
  // Equal counts keep the order of the list above, since the sort is stable.
  const filled = parts.filter(([, tokens]) => tokens > 0).sort(([, a], [, b]) => b - a)
  const total = filled.reduce((sum, [, tokens]) => sum + tokens, 0)
  // Rounds to one decimal: 100 of 300 becomes 333.3, then 333, then 33.3. An empty list never
  // reaches the division.
  return filled.map(([key, tokens]) => ({ key, tokens, pct: Math.round((tokens / total) * 1000) / 10 }))
}
