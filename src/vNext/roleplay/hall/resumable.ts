import type { Conversation, RoleCard } from '../../core/api/types'
import { playedCardId } from '../roleplayCard'

export interface ResumableRoleplay {
  readonly conv: Conversation
  readonly card: RoleCard
}

/** The first story of the list whose card is among these. */
export function findResumableRoleplay(
  conversations: readonly Conversation[] | undefined,
  cards: readonly RoleCard[],
): ResumableRoleplay | null {
  const byId = new Map(cards.map(card => [card.id, card]))
  for (const conv of conversations ?? []) {
    const card = byId.get(playedCardId(conv) ?? '')
    if (card) return { conv, card }
  }
  return null
}

/** The last words of a story as one plain line. */
export const previewLine = (preview: string | null | undefined): string =>
  (preview ?? '')
    .replace(/[*_`#>]+/g, '')
    .replace(/\s+/g, ' ')
    .trim()
