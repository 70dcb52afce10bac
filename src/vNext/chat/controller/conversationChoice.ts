import type { Conversation } from '../../core/api/types'
import type { ChatMode } from '../../core/storage/keys'
import { firstConversationOfMode } from '../rules/conversationRules'

/**
 * What was open last: `conversationId` null is a new chat, undefined says that nothing is known. Only an
 * explicit choice is binding; a guess from another page's cache gives way to any conversation that fits.
 */
export interface SavedChoice {
  readonly conversationId: string | null | undefined
  readonly isExplicit: boolean
}

export const NO_CHOICE: SavedChoice = { conversationId: undefined, isExplicit: false }

/** The conversation to open by itself, or null for a new chat. */
export function chooseConversation(
  conversations: readonly Conversation[],
  mode: ChatMode,
  { conversationId, isExplicit }: SavedChoice,
): Conversation | null {
  if (conversationId === null) return null
  const saved = conversations.find(({ id }) => id === conversationId)
  if (saved && firstConversationOfMode([saved], mode)) return saved
  return isExplicit ? null : firstConversationOfMode(conversations, mode)
}
