import type { Conversation, Page, RoleplayReplyLength } from '../../core/api/types'
import { toApiError } from '../../core/errors'
import { translate } from '../../core/i18n/translate'
import { acceptsLocalData, readConversationCache } from '../../core/storage/caches'
import { modelGroupPrefKey } from '../../core/storage/keys'
import { deviceStorage } from '../../core/storage/safe'
import { fallbackChatModelId } from '../../shell/kit/models'
import { forgetFailed } from '../rules/askedTurns'
import { DEFAULT_CHAT_TUNING } from '../rules/chatDefaults'
import { itemsFromCache, toChatItems } from '../rules/chatItems'
import { mergeConversationPage } from '../rules/conversationRules'
import type { ChatActions, ChatSettingsPatch } from '../state/chatState'
import { type ChatCore, withConversation } from './chatCore'
import { type ChatFacts, isLoadingMessages, isTiedUp, modelForNewChat, type Opening } from './chatFacts'
import { MESSAGES_PER_PAGE } from './compaction'
import { updateConversation } from './conversationWrites'
import { modelOf, rememberModel } from './pickedModels'
import { showTalk } from './showTalk'

export const CONVERSATIONS_PER_PAGE = 50

/** What every change of conversation puts back. */
const FRESH_VISIT = {
  messagesCursor: null,
  messagesError: null,
  olderLoad: null,
  banner: null,
  newChatConversation: null,
  newChatSettings: {},
  activeScene: null,
  tuning: DEFAULT_CHAT_TUNING,
} satisfies Partial<ChatFacts>

export interface ConversationView
  extends Pick<
    ChatActions,
    'newChat' | 'loadOlderMessages' | 'loadMoreConversations' | 'pickModel' | 'pickGroup' | 'updateSettings'
  > {
  /** Answers whether the conversation was opened and is still open when its messages have come. */
  open(conversation: Conversation, locateMessageId?: string | null): Promise<boolean>
  /** A new chat after the open conversation was deleted. */
  resetToNewChat(): void
  /** Reads the newest ones anew. */
  loadConversations(): Promise<void>
  /** Never fails: what it follows has been done, whether or not the list shows it. */
  refreshConversations(): Promise<void>
}

/** What is open, and what of it is loaded. */
export function createConversationView(core: ChatCore): ConversationView {
  const { api, userId, toast } = core

  async function open(conversation: Conversation, locateMessageId: string | null = null): Promise<boolean> {
    if (isTiedUp(core.facts())) return false
    core.select()
    forgetFailed(userId)
    const copy = readConversationCache(userId, conversation.id)
    const talk = showTalk(core, conversation.id, {
      stored: copy ? itemsFromCache(copy.items) : [],
      isCopy: true,
    })
    const { items } = talk
    // Of a turn that has ended since, the copy may know nothing that can be shown.
    const opening: Opening = { hasCopy: copy !== null && items.length > 0 }
    core.change(facts => ({
      ...FRESH_VISIT,
      ...talk,
      visit: facts.visit + 1,
      conversation,
      activeModelId: modelOf(conversation),
      opening,
      locateMessageId,
    }))

    const isOpen = () => core.facts().opening === opening
    try {
      const page = await api.conversations.messages(conversation.id, { limit: MESSAGES_PER_PAGE })
      if (!isOpen()) return false
      core.change(facts => ({
        opening: null,
        // What the user did with the copy in the meantime stays.
        ...(facts.items === items
          ? {
              ...showTalk(core, conversation.id, { stored: toChatItems(page.items) }),
              messagesCursor: page.nextCursor,
            }
          : cursorBefore(facts, page)),
      }))
    } catch (thrown) {
      if (!isOpen()) return false
      core.change({ opening: null, ...(!opening.hasCopy && { messagesError: toApiError(thrown) }) })
      if (opening.hasCopy) toast(translate('刷新失败，正在展示本地缓存'))
    }
    return true
  }

  function resetToNewChat() {
    core.select()
    forgetFailed(userId)
    core.change(facts => ({
      ...FRESH_VISIT,
      ...showTalk(core, null, { stored: [] }),
      visit: facts.visit + 1,
      activeModelId: modelForNewChat(facts, facts.conversation?.demo ? undefined : facts.activeModelId),
      conversation: null,
      opening: null,
      locateMessageId: null,
      newChats: facts.newChats + 1,
    }))
  }

  async function loadConversations() {
    const page = await api.conversations.list({ limit: CONVERSATIONS_PER_PAGE })
    core.change(({ conversations }) => withFreshConversations(conversations, page))
  }

  return {
    open,
    resetToNewChat,

    newChat() {
      if (isTiedUp(core.facts())) return false
      resetToNewChat()
      return true
    },

    async loadOlderMessages() {
      const { conversation, messagesCursor: cursor, olderLoad } = core.facts()
      if (!conversation || !cursor || olderLoad || isLoadingMessages(core.facts())) return
      const load = {}
      core.change({ olderLoad: load })
      const isWanted = () => core.facts().olderLoad === load && core.facts().messagesCursor === cursor
      try {
        const page = await api.conversations.messages(conversation.id, { limit: MESSAGES_PER_PAGE, cursor })
        if (!isWanted()) return
        core.change(({ items }) => {
          const shown = new Set(items.flatMap(({ id, serverId }) => [id, serverId]))
          const older = toChatItems(page.items).filter(({ id }) => !shown.has(id))
          return { items: [...older, ...items], messagesCursor: page.nextCursor }
        })
      } catch (thrown) {
        if (isWanted()) core.report(thrown)
      } finally {
        if (core.facts().olderLoad === load) core.change({ olderLoad: null })
      }
    },

    async loadMoreConversations() {
      const { conversationsCursor: cursor, loadingMoreConversations } = core.facts()
      if (!cursor || loadingMoreConversations) return
      core.change({ loadingMoreConversations: true })
      try {
        const page = await api.conversations.list({ limit: CONVERSATIONS_PER_PAGE, cursor })
        core.change(({ conversations }) => ({
          conversations: [
            ...conversations,
            ...page.items.filter(({ id }) => !conversations.some(shown => shown.id === id)),
          ],
          conversationsCursor: page.nextCursor,
        }))
      } catch (thrown) {
        core.report(thrown)
      } finally {
        core.change({ loadingMoreConversations: false })
      }
    },

    loadConversations,
    refreshConversations: () => loadConversations().catch(thrown => void core.report(thrown)),

    pickModel(activeModelId) {
      rememberModel(core.facts().conversation, activeModelId)
      core.change({ activeModelId })
    },

    async pickGroup(groupId) {
      const { modelGroups, switchingGroupId, conversation, activeModelId } = core.facts()
      const group = modelGroups?.items.find(({ id }) => id === groupId)
      if (!group || switchingGroupId) return
      if (acceptsLocalData(userId)) deviceStorage.set(modelGroupPrefKey(userId), groupId)
      const fallback = fallbackChatModelId(group.models, activeModelId)
      const model = fallback ? { activeModelId: fallback } : {}
      if (!conversation) {
        core.change({ chosenGroupId: groupId, ...model })
        return
      }

      const isCurrent = core.select()
      core.change({ chosenGroupId: groupId, switchingGroupId: groupId })
      try {
        const updated = await updateConversation(api, conversation.id, { modelGroupId: groupId })
        const isStillOpen = isCurrent() && core.facts().conversation?.id === updated.id
        if (fallback) rememberModel(updated, fallback)
        core.change(facts => ({
          ...withConversation(facts, updated.id, () => updated),
          ...(isStillOpen && model),
        }))
      } catch (thrown) {
        core.report(thrown)
      } finally {
        core.change({ switchingGroupId: null })
      }
    },

    async updateSettings(patch, conversation = core.facts().conversation) {
      const { tuning, stored } = splitSettings(patch)
      if (Object.keys(tuning).length > 0) core.change(facts => ({ tuning: { ...facts.tuning, ...tuning } }))
      if (Object.keys(stored).length === 0) return true
      if (!conversation) {
        core.change(({ newChatSettings }) => ({ newChatSettings: { ...newChatSettings, ...stored } }))
        return true
      }
      try {
        const updated = await updateConversation(api, conversation.id, stored)
        core.change(facts => withConversation(facts, updated.id, () => updated))
        return true
      } catch (thrown) {
        core.report(thrown)
        return false
      }
    },
  }
}

/** The list after its first portion was loaded anew. */
export function withFreshConversations(
  shown: readonly Conversation[],
  page: Page<Conversation>,
): Partial<ChatFacts> {
  const { merged, hasTail } = mergeConversationPage(shown, page.items)
  return { conversations: merged, ...(!hasTail && { conversationsCursor: page.nextCursor }) }
}

/** The place to go on from, when the oldest message shown is the oldest of the fresh page. */
export function cursorBefore<Message extends { id: string }>(
  { items }: Pick<ChatFacts, 'items'>,
  page: Page<Message>,
): Partial<ChatFacts> {
  const oldest = items.find(({ serverId }) => serverId)?.serverId
  return oldest !== undefined && oldest === page.items[0]?.id ? { messagesCursor: page.nextCursor } : {}
}

/** The tuning holds for this visit; the rest is stored with the conversation. */
function splitSettings({ systemPrompt, roleplayMemory, roleplayReplyLength, ...tuning }: ChatSettingsPatch) {
  const { reasoningEffort } = tuning
  const replyLength: RoleplayReplyLength | null | undefined =
    roleplayReplyLength === null ? 'standard' : roleplayReplyLength
  return {
    tuning: { ...tuning, ...(reasoningEffort === 'default' && { reasoningEffort: null }) },
    stored: {
      ...(systemPrompt !== undefined && { systemPrompt }),
      ...(roleplayMemory !== undefined && { roleplayMemory }),
      ...(replyLength !== undefined && { replyLength }),
    },
  }
}
