import type { Conversation } from '../../core/api/types'
import { toApiError } from '../../core/errors'
import { isTeenMode } from '../../core/flags/teenMode'
import { translate } from '../../core/i18n/translate'
import { removeConversationCache } from '../../core/storage/caches'
import { createKeyedWrite } from '../../shell/kit/data/lostAnswer'
import { changeAsked } from '../rules/askedTurns'
import { writeChatDraft } from '../rules/chatDrafts'
import { removeChatBackground } from '../rules/conversationRules'
import type { ChatActions } from '../state/chatState'
import { type ChatCore, withConversation, withoutConversation } from './chatCore'
import { isTiedUp } from './chatFacts'
import type { ConversationView } from './conversationView'
import { removeConversation, updateConversation } from './conversationWrites'

type ConversationActions = Pick<
  ChatActions,
  | 'renameConversation'
  | 'togglePin'
  | 'toggleMemoryOff'
  | 'duplicateConversation'
  | 'deleteConversation'
  | 'deleteConversations'
>

const untilFree = (core: ChatCore): Promise<void> =>
  new Promise(resolve => {
    const check = () => {
      if (isTiedUp(core.facts())) return
      stopWaiting()
      resolve()
    }
    const stopWaiting = core.onChange(check)
    check()
  })

/** What can be done to conversations as a whole. Each says why it failed, and answers whether it did not. */
export function createConversationActions(
  core: ChatCore,
  view: ConversationView,
  stopTurn: () => void,
): ConversationActions {
  const { api, userId, toast } = core
  const copyOnce = createKeyedWrite('conv-dup')

  async function attempt(work: () => Promise<void>): Promise<boolean> {
    try {
      await work()
      return true
    } catch (thrown) {
      core.report(thrown)
      return false
    }
  }

  const show = (changed: Conversation) =>
    core.change(facts => withConversation(facts, changed.id, () => changed))

  const isOpen = ({ id }: Conversation) => core.facts().conversation?.id === id

  function stopIfOpen(conversation: Conversation) {
    if (isOpen(conversation) && core.facts().phase !== 'idle') stopTurn()
  }

  /** What is typed while a conversation is being deleted belongs to the new chat, and so that comes at once. */
  async function leave(conversation: Conversation): Promise<void> {
    stopIfOpen(conversation)
    // A stopped turn ends within moments; until then the composer is busy with it.
    await untilFree(core)
    if (isOpen(conversation)) view.resetToNewChat()
  }

  async function remove(conversation: Conversation): Promise<void> {
    await removeConversation(api, conversation.id)
    core.removedIds.add(conversation.id)
    if (isOpen(conversation)) {
      stopIfOpen(conversation)
      view.resetToNewChat()
    }
    core.change(facts => withoutConversation(facts, conversation.id))
    // Last, so that nothing above writes them again.
    removeChatBackground(userId, conversation.id)
    removeConversationCache(userId, conversation.id)
    writeChatDraft(userId, conversation.id, '')
    changeAsked(userId, turns => turns.filter(turn => turn.conversationId !== conversation.id))
  }

  return {
    async renameConversation(conversation, text) {
      const title = text.trim()
      if (!title || title === conversation.title) return true
      return attempt(async () => show(await updateConversation(api, conversation.id, { title })))
    },

    togglePin: conversation =>
      attempt(async () => {
        const changed = await updateConversation(api, conversation.id, { pinned: !conversation.pinned })
        show(changed)
        await view.refreshConversations()
      }),

    async toggleMemoryOff(conversation) {
      if (conversation.memoryOff && isTeenMode(userId)) {
        toast(translate('青少年模式下不能开启记忆'))
        return false
      }
      return attempt(async () => {
        const changed = await updateConversation(api, conversation.id, { memoryOff: !conversation.memoryOff })
        show(changed)
        toast(translate(changed.memoryOff ? '这段对话不再带入你的记忆' : '这段对话已恢复带入记忆'))
      })
    },

    duplicateConversation: ({ id }) =>
      attempt(async () => {
        await copyOnce(
          id,
          key => api.conversations.duplicate(id, key),
          // Which one is the copy nobody can tell, but the list shows it.
          async () => void (await view.loadConversations()),
        )
        await view.refreshConversations()
        toast(translate('已复制会话'))
      }),

    async deleteConversation(conversation) {
      if (isOpen(conversation)) void leave(conversation)
      return attempt(async () => {
        await remove(conversation)
        toast(translate('会话已删除'))
      })
    },

    async deleteConversations(conversations) {
      const total = conversations.length
      if (total === 0) return
      if (core.facts().batchDelete) {
        toast(translate('上一批还在删，等它删完再来'))
        return
      }
      core.change({ batchDelete: { done: 0, total } })
      const open = conversations.find(isOpen)
      if (open) void leave(open)

      const failures: string[] = []
      for (const [index, conversation] of conversations.entries()) {
        await remove(conversation).catch(thrown => failures.push(toApiError(thrown).message))
        core.change({ batchDelete: { done: index + 1, total } })
      }
      core.change({ batchDelete: null })

      const m = failures.length
      const n = total - m
      const reason = failures[0] || translate('删除失败，请稍后再试')
      if (m === 0) toast(translate('已删除 {n} 个会话', { n }))
      else toast(n === 0 ? reason : translate('已删除 {n} 个，{m} 个失败：{reason}', { n, m, reason }))
    },
  }
}
