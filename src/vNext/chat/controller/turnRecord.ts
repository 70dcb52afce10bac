import type { ApiError } from '../../core/errors'
import { type AskedTurn, forgetAsked, keepAsked, noteAsked, readAsked, type Turn } from '../rules/askedTurns'
import { localItemId } from '../rules/conversationRules'
import type { ChatCore } from './chatCore'

const HEARD_EVERY_MS = 10_000

export interface TurnRecord {
  /** The request goes out. From now on the server may have it, whatever comes back. */
  ask(conversationId: string): void
  hear(requestId: string): void
  /** The server has named the turn, and so has it. */
  isHeard(): boolean
  note(news: Pick<Partial<AskedTurn>, 'stage' | 'failure'>): void
  /** The server has failed to answer, and may have stored the question. Another attempt gets another name. */
  fail(messageId: string | undefined, failure: ApiError | null): void
  /** With the ids of its stored messages. */
  end(...stored: (string | undefined)[]): void
}

/** Keeps the record of a turn from the moment at which the composer lets go of it. */
export function recordTurn(
  { userId, clock, facts }: ChatCore,
  turn: Turn,
  answerId = localItemId('a'),
): TurnRecord {
  const { items, conversation } = facts()
  // Asked again under the same key, it is the turn that the server has named, and may have stored, before.
  const before = readAsked(userId).find(({ key }) => key === turn.key)
  let requestId = before?.requestId ?? null
  let heardAt = clock.now()
  keepAsked(userId, {
    ...turn,
    stage: 'unsent',
    conversationId: conversation?.id ?? null,
    answerId,
    isWhole: true,
    failure: null,
    requestId,
    heardAt,
    known: before?.known ?? items.flatMap(({ serverId }) => serverId ?? []),
  })
  const note = (news: Partial<AskedTurn>) => noteAsked(userId, turn.key, news)

  return {
    ask: conversationId => note({ stage: 'asked', conversationId }),

    hear(name) {
      const now = clock.now()
      if (requestId === name && now - heardAt < HEARD_EVERY_MS) return
      requestId = name
      heardAt = now
      note({ requestId, heardAt })
    },

    isHeard: () => requestId !== null,
    note: news => note({ heardAt: clock.now(), ...news }),
    fail: (serverId, failure) =>
      note({
        stage: serverId ? 'failed' : 'unsent',
        failure,
        requestId: null,
        ...(serverId && turn.question && { question: { ...turn.question, serverId } }),
      }),
    end: (...stored) => forgetAsked(userId, turn.key, stored),
  }
}
