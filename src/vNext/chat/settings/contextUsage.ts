import { isHeavyContext, isNearContextLimit } from '../rules/tokenEstimate'
import type { ContextStats } from '../state/chatState'

export interface ContextUsage {
  /** What already stands in the conversation, the platform's own prompt included. */
  readonly used: number
  /** The same with what the composer holds. */
  readonly withDraft: number
  /** Parts of the window, 0 to 1; all 0 for a model without one. */
  readonly usedShare: number
  readonly draftShare: number
  readonly totalShare: number
  /** "heavy" is slow and dear, "full" is about to be refused. */
  readonly warning: 'heavy' | 'full' | null
}

export function contextUsage(
  stats: ContextStats,
  platformTokens: number,
  draftTokens: number,
  window: number,
): ContextUsage {
  const used = stats.tokens + stats.personaTokens + platformTokens
  const withDraft = used + draftTokens
  const shareOf = (tokens: number) => (window > 0 ? Math.min(1, tokens / window) : 0)
  const usedShare = shareOf(used)
  const totalShare = shareOf(withDraft)
  return {
    used,
    withDraft,
    usedShare,
    draftShare: Math.min(1 - usedShare, shareOf(draftTokens)),
    totalShare,
    warning: isNearContextLimit(withDraft, window) ? 'full' : isHeavyContext(withDraft) ? 'heavy' : null,
  }
}
