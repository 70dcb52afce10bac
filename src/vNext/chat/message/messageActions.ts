import { createContext, useContext } from 'react'
import type { ChatItem } from '../../core/api/types'
import { type ChatState, useChat } from '../state/chatState'

/** What can be done with a message; made once for the page, so that no message is drawn again for it. */
export interface MessageActions {
  retry(item: ChatItem): void
  compactAndRetry(item: ChatItem): void
  regenerate(item: ChatItem): void
  /** Edits a message, or takes a failed question back into the composer. */
  edit(item: ChatItem): void
  copy(item: ChatItem): Promise<boolean>
  feedback(item: ChatItem): void
  remove(item: ChatItem): void
  toggleToolbar(item: ChatItem): void
  openActions(item: ChatItem): void
}

const MessageActionsContext = createContext<MessageActions | null>(null)

export const MessageActionsProvider = MessageActionsContext.Provider

export function useMessageActions(): MessageActions {
  const actions = useContext(MessageActionsContext)
  if (!actions) throw new Error('Messages live inside a MessageActionsProvider')
  return actions
}

/** Why no message can be asked again just now, as a text key; null when it can. */
function actionsBlock({ compacting, phase, loading }: ChatState): string | null {
  if (compacting) return '正在压缩上下文，稍后再试'
  if (phase !== 'idle') return '正在回答中，等这次回答结束再重试'
  return loading ? '正在加载消息，请稍候' : null
}

/** Read by the controls alone: a turn that begins or ends draws no message again. */
export const useActionsBlock = (): string | null => useChat(actionsBlock)
