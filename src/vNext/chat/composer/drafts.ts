import { deviceStorage, unfinishedStorage } from '../../core/storage/safe'

const DRAFT_PREFIX = 'qc.vnext.chat.draft.'
const MIC_EXPLAINED_KEY = 'qc.voice.micExplained'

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

/** Without readable storage the explanation would come back at every press: it counts as read then. */
export function isMicExplained(): boolean {
  const storage = deviceStorage.storageOrNull()
  if (!storage) return true
  try {
    return storage.getItem(MIC_EXPLAINED_KEY) === '1'
  } catch {
    return true
  }
}

export const markMicExplained = (): void => void deviceStorage.set(MIC_EXPLAINED_KEY, '1')
