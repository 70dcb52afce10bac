import { unfinishedStorage } from '../../core/storage/safe'

const DRAFT_PREFIX = 'qc.vnext.chat.draft.'

export const chatDraftKey = (userId: string, conversationId: string | null): string =>
  `${DRAFT_PREFIX}${userId}.${conversationId ?? 'new'}`

export function readChatDraft(userId: string | null, conversationId: string | null): string {
  return (userId && unfinishedStorage.get(chatDraftKey(userId, conversationId))) || ''
}

export function writeChatDraft(userId: string | null, conversationId: string | null, text: string): void {
  if (!userId) return
  const key = chatDraftKey(userId, conversationId)
  if (text) unfinishedStorage.set(key, text)
  else unfinishedStorage.remove(key)
}
