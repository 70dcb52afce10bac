import type { ChatMessage, ContextInsight } from '../../../core/api/types'

const PLATFORM_PROMPT_TOKENS = 612
/** How much cheaper a cached token is. */
const CACHE_DISCOUNT = 0.75

/** How well the answers of a conversation used the prompt cache. */
export function contextInsight(messages: readonly ChatMessage[]): ContextInsight {
  const samples = messages.flatMap(({ usage }) => (usage?.status === 'succeeded' ? [usage] : []))
  const inputTokens = samples.reduce((sum, usage) => sum + usage.inputTokens, 0)
  const cachedInputTokens = samples.reduce((sum, usage) => sum + (usage.cachedInputTokens ?? 0), 0)
  const percent = (tokens: number) =>
    inputTokens === 0 ? null : Math.round((tokens / inputTokens) * 1000) / 10
  return {
    platformPromptTokens: PLATFORM_PROMPT_TOKENS,
    inputTokens,
    cachedInputTokens,
    sampleCount: samples.length,
    cacheHitRatePct: percent(cachedInputTokens),
    cacheSavedPct: percent(cachedInputTokens * CACHE_DISCOUNT),
  }
}
