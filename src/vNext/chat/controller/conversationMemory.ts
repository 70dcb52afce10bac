import { isTeenMode } from '../../core/flags/teenMode'
import { translate } from '../../core/i18n/translate'
import { createKeyedWrite } from '../../shell/kit/data/lostAnswer'
import type { ChatActions } from '../state/chatState'
import { type ChatCore, withConversation } from './chatCore'

export interface ConversationMemory extends Pick<ChatActions, 'memoryDraft'> {
  /** Role-play: folds the older plot into the story's timeline. */
  foldTimeline(conversationId: string): Promise<void>
  /** Lets the backend note what the talk told about the user. */
  extractMemories(conversationId: string): Promise<void>
}

export function createConversationMemory(core: ChatCore): ConversationMemory {
  const { api, userId, toast } = core
  const foldOnce = createKeyedWrite('rp-timeline')
  const draftOnce = createKeyedWrite('rp-memory')
  let isFolding = false
  let isExtracting = false

  return {
    async foldTimeline(conversationId) {
      const { activeModelId } = core.facts()
      if (isFolding || !activeModelId) return
      isFolding = true
      try {
        const { conversation } = await foldOnce(`${conversationId} ${activeModelId}`, key =>
          api.roleplay.timeline(conversationId, activeModelId, key),
        )
        const { contextFromMessageId } = conversation
        core.change(facts =>
          withConversation(facts, conversationId, other => ({ ...other, contextFromMessageId })),
        )
      } catch {
        // The next answer asks for it again.
      } finally {
        isFolding = false
      }
    },

    async extractMemories(conversationId) {
      if (isExtracting || isTeenMode(userId)) return
      isExtracting = true
      try {
        const { added, updated } = await api.memories.extract(conversationId)
        const n = added.length + updated.length
        if (n > 0) toast(translate('已记下 {n} 条关于你的信息，可在「我的 · 记忆」里查看或删除', { n }))
      } catch {
        // The next answer asks for it again.
      } finally {
        isExtracting = false
      }
    },

    async memoryDraft() {
      const { conversation, activeModelId, items } = core.facts()
      if (conversation?.kind !== 'roleplay' || !activeModelId) return null
      try {
        // Once the story has gone on, a draft without its latest turns is of no use.
        const target = `${conversation.id} ${activeModelId} ${items.at(-1)?.serverId}`
        const drafted = await draftOnce(target, key =>
          api.roleplay.memoryDraft(conversation.id, activeModelId, key),
        )
        return drafted.draft
      } catch (thrown) {
        core.report(thrown)
        return null
      }
    },
  }
}
