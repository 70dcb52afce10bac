import type { ChatItem } from '../../core/api/types'
import { type AskedTurn, forgetAsked, keepAsked, questionToKeep, readAsked } from '../rules/askedTurns'
import type { ChatCore } from './chatCore'
import type { Turn } from './turnRequest'

const HEARD_EVERY_MS = 10_000

/** What a later page needs to find the answer, should this one be left before its end. */
export function createAskedNote({ userId, clock, facts }: ChatCore, turn: Turn, question?: ChatItem) {
  const { items } = facts()
  const known = items.flatMap(({ serverId }) => serverId ?? [])
  const asked = question ?? items.find(({ id, serverId }) => id === turn.questionId && !serverId)
  let kept: AskedTurn | null = null

  const keep = (next: AskedTurn) => {
    kept = next
    keepAsked(userId, next)
  }

  return {
    begin(conversationId: string): void {
      const { key } = turn.action
      const before = readAsked(userId, conversationId).find(other => other.key === key)
      keep({
        conversationId,
        key,
        // Asked again under the same key, it is the turn that the server has named before.
        requestId: before?.requestId ?? null,
        heardAt: clock.now(),
        text: turn.request.content,
        question: questionToKeep(asked),
        placeAfter: turn.placeAfter,
        known,
      })
    },

    hear(requestId: string): void {
      if (!kept) return
      const isNews = kept.requestId !== requestId || clock.now() - kept.heardAt >= HEARD_EVERY_MS
      if (isNews) keep({ ...kept, requestId, heardAt: clock.now() })
    },

    /** The server has the turn, and nothing was heard of its end. */
    isHeard: () => kept?.requestId != null,

    end(): void {
      if (kept) forgetAsked(userId, kept)
    },

    /** The server may have kept the question all the same; nobody waits for its answer. */
    stop(): void {
      if (kept?.requestId) keep({ ...kept, heardAt: 0 })
      else this.end()
    },
  }
}
