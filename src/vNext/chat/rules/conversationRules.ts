import type { AttachmentFile, Conversation, FileDescriptor, Model } from '../../core/api/types'
import {
  autoCompactPrefKey,
  type ChatMode,
  chatBackgroundKey,
  modelGroupPrefKey,
} from '../../core/storage/keys'
import { deviceStorage } from '../../core/storage/safe'
import { isTextChatModel } from '../../shell/kit/models'
import type { ChatPhase, ChatState } from '../state/chatState'

/** The model of a new chat: the preferred one while it works, else the first that does. */
export function pickDefaultModel(models: readonly Model[], preferredId: string | null | undefined): string {
  const chatModels = models.filter(isTextChatModel)
  const available = chatModels.filter(model => model.status === 'available')
  const preferred = available.find(model => model.id === preferredId)
  return (preferred ?? available[0] ?? chatModels[0] ?? models[0])?.id ?? ''
}

interface BootMoment {
  readonly selectionChanged: boolean
  readonly sendWaiting: boolean
  readonly phase: ChatPhase
}

/** Whether what the start loaded may replace what the user sees: only while they have done nothing yet. */
export function canApplyBootData(moment: BootMoment): boolean {
  const { selectionChanged, sendWaiting, phase } = moment
  return !selectionChanged && !sendWaiting && phase === 'idle'
}

/** A fresh first page before the older conversations that are already loaded. */
export function mergeConversationPage(
  existing: readonly Conversation[],
  fresh: readonly Conversation[],
): { merged: Conversation[]; hasTail: boolean } {
  const freshIds = new Set(fresh.map(conversation => conversation.id))
  const tail = existing.filter(conversation => !freshIds.has(conversation.id))
  return { merged: [...fresh, ...tail], hasTail: tail.length > 0 }
}

export function firstConversationOfMode(
  conversations: readonly Conversation[],
  mode: ChatMode,
): Conversation | null {
  const isWanted = ({ kind }: Conversation) => (kind === 'roleplay') === (mode === 'tavern')
  return conversations.find(isWanted) ?? null
}

/** Nothing can be asked or set while the messages are not there. */
export const isChatClosed = ({ loading, loadError }: Pick<ChatState, 'loading' | 'loadError'>): boolean =>
  loading || loadError !== null

/** Why the open conversation cannot be left just now; a text key. */
export function whyTiedUp({ compacting, phase }: Pick<ChatState, 'compacting' | 'phase'>): string {
  if (compacting) return '正在压缩上下文，稍候再切换'
  return phase === 'idle' ? '正在发送中，请稍候再切换' : '正在回答中，请先停止生成再切换'
}

/** The attachments of a question as it is stored and shown, without their texts. */
export function toFileDescriptors(
  files: readonly AttachmentFile[] | null | undefined,
): FileDescriptor[] | undefined {
  if (!files?.length) return undefined
  return files.map(({ name, type, text, url, docFileId }) => ({
    name,
    type,
    chars: text.length,
    ...(type === 'link' && url && { url }),
    ...(docFileId && { docFileId }),
  }))
}

let lastLocalItem = 0

/** "a" for answers, "u" for questions. */
export function localItemId(prefix: 'a' | 'u'): string {
  lastLocalItem += 1
  return `local-${prefix}-${lastLocalItem}`
}

export function pickRandom<T>(list: readonly [T, ...T[]]): T {
  return list[Math.floor(Math.random() * list.length)] ?? list[0]
}

export const readModelGroupPref = (userId: string): string | null =>
  deviceStorage.get(modelGroupPrefKey(userId))

export const readAutoCompactPref = (userId: string): boolean =>
  deviceStorage.get(autoCompactPrefKey(userId)) === '1'

export function removeChatBackground(userId: string | null | undefined, conversationId: string): void {
  if (userId) deviceStorage.remove(chatBackgroundKey(userId, conversationId))
}
