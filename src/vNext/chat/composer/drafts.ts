import { deviceStorage, tabStorage } from '../../core/storage/safe'

const DRAFT_PREFIX = 'qc.vnext.chat.draft.'
const UNSENT_PREFIX = 'qc.vnext.chat.unsent.'
const MIC_EXPLAINED_KEY = 'qc.voice.micExplained'

export const chatDraftKey = (userId: string, conversationId: string | null): string =>
  `${DRAFT_PREFIX}${userId}.${conversationId ?? 'new'}`

export function readChatDraft(userId: string | null, conversationId: string | null): string {
  return (userId && tabStorage.get(chatDraftKey(userId, conversationId))) || ''
}

export function writeChatDraft(userId: string | null, conversationId: string | null, text: string): void {
  if (!userId) return
  const key = chatDraftKey(userId, conversationId)
  if (text) tabStorage.set(key, text)
  else tabStorage.remove(key)
}

/** A question that left the composer and is not known to have reached the server. */
export interface UnsentQuestion {
  readonly conversationId: string | null
  readonly text: string
}

export function readUnsent(userId: string | null): UnsentQuestion | null {
  const stored = userId ? tabStorage.getJson(UNSENT_PREFIX + userId) : null
  if (typeof stored !== 'object' || stored === null || !('text' in stored) || !('conversationId' in stored)) {
    return null
  }
  const { text, conversationId } = stored
  const isWhole = typeof text === 'string' && (conversationId === null || typeof conversationId === 'string')
  return isWhole ? { text, conversationId } : null
}

export function writeUnsent(userId: string | null, question: UnsentQuestion | null): void {
  if (!userId) return
  if (question) tabStorage.setJson(UNSENT_PREFIX + userId, question)
  else tabStorage.remove(UNSENT_PREFIX + userId)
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
