import type { ChatMessage, Conversation, RoleCard } from '../../core/api/types'
import { playedCardId } from '../roleplayCard'
import { DIVINATION_KINDS, type DivinationKindMeta } from './kinds'

const XUANXUE_TICKET_MAX = 6

/** A kind of divination and the card that plays it. */
export interface Hall {
  readonly meta: DivinationKindMeta
  readonly card: RoleCard
}

/** A question that was asked in a hall. */
export interface Ticket {
  readonly conversation: Conversation
  readonly hall: Hall
}

/** The first card of a kind opens its hall; a kind without one has none. */
export function hallsOf(scripts: readonly RoleCard[]): readonly Hall[] {
  return DIVINATION_KINDS.flatMap(meta => {
    const card = scripts.find(({ divinationKind }) => divinationKind === meta.kind)
    return card ? [{ meta, card }] : []
  })
}

export function ticketsOf(conversations: readonly Conversation[], halls: readonly Hall[]): readonly Ticket[] {
  return conversations
    .flatMap(conversation => {
      const hall = halls.find(({ card }) => card.id === playedCardId(conversation))
      return hall ? [{ conversation, hall }] : []
    })
    .slice(0, XUANXUE_TICKET_MAX)
}

export function latestConversationByCharacter(
  conversations: readonly Conversation[],
): ReadonlyMap<string, Conversation> {
  const latest = new Map<string, Conversation>()
  for (const conversation of conversations) {
    const cardId = playedCardId(conversation)
    if (!cardId) continue
    const known = latest.get(cardId)
    if (!known || Date.parse(conversation.updatedAt) > Date.parse(known.updatedAt)) {
      latest.set(cardId, conversation)
    }
  }
  return latest
}

export const hasUserMessage = (messages: readonly Pick<ChatMessage, 'role'>[]): boolean =>
  messages.some(({ role }) => role === 'user')
