import type { AttachmentFile, OutgoingImage } from '../../core/api/types'
import { API_ERROR_CODES, toApiError } from '../../core/errors'
import { translate } from '../../core/i18n/translate'
import { acceptsLocalData } from '../../core/storage/caches'
import { autoCompactPrefKey } from '../../core/storage/keys'
import { deviceStorage } from '../../core/storage/safe'
import { createKeyedWrite } from '../../shell/kit/data/lostAnswer'
import { toChatItems, withStored } from '../rules/chatItems'
import { computeContextStats } from '../rules/contextStats'
import { estimatePromptTokens, estimateTokens, isNearContextLimit } from '../rules/tokenEstimate'
import type { ChatActions, CompactOutcome } from '../state/chatState'
import { type ChatCore, withConversation } from './chatCore'
import { activeSystemPrompt, type ChatFacts, isBusy } from './chatFacts'
import { showTalk } from './showTalk'

export const MESSAGES_PER_PAGE = 50

export interface Message {
  readonly content: string
  readonly images: readonly OutgoingImage[]
  readonly files: readonly AttachmentFile[]
}

/** Whether the message would fill the window so far that the older ones are better folded first. */
export function needsCompaction(facts: ChatFacts, { content, images, files }: Message): boolean {
  const { autoCompact, conversation, models, activeModelId, items, tuning } = facts
  if (!autoCompact || !conversation || conversation.kind === 'roleplay') return false
  const model = models.find(({ id }) => id === activeModelId)
  if (!model) return false
  const stats = computeContextStats(
    items,
    conversation,
    tuning.contextLimit ?? 0,
    activeSystemPrompt(facts) ?? '',
  )
  const outgoing =
    estimatePromptTokens(content, images.length) +
    files.reduce((sum, file) => sum + estimateTokens(file.text), 0)
  return stats.messageCount >= 2 && isNearContextLimit(stats.tokens + outgoing, model.contextWindow)
}

export interface Compaction
  extends Pick<ChatActions, 'compact' | 'toggleAutoCompact' | 'fetchContextInsight'> {
  /** Folds the older messages, within whatever the page is busy with. */
  run(): Promise<CompactOutcome>
}

export function createCompaction(core: ChatCore): Compaction {
  const { api, userId, toast } = core
  const compactOnce = createKeyedWrite('compact')

  async function fold(): Promise<CompactOutcome> {
    const { conversation, activeModelId: model } = core.facts()
    if (!conversation || !model) return 'error'
    const isCurrent = core.watchSelection()
    const { id, contextFromMessageId } = conversation
    try {
      const folded = await compactOnce(
        `${id} ${model}`,
        async key => (await api.conversations.compact(id, model, key)).conversation,
        async () => {
          const now = await api.conversations.get(id)
          return now.contextFromMessageId === contextFromMessageId ? undefined : now
        },
      )
      const isStillOpen = isCurrent() && core.facts().conversation?.id === id
      core.change(facts => withConversation(facts, id, () => folded))
      if (!isStillOpen) return 'error'
    } catch (thrown) {
      const error = toApiError(thrown)
      if (error.code !== API_ERROR_CODES.INSUFFICIENT_BALANCE) {
        toast(error.message)
        return 'error'
      }
      core.change({ banner: error })
      return 'insufficient'
    }
    await reloadMessages(id)
    return 'ok'
  }

  async function reloadMessages(conversationId: string) {
    const isCurrent = core.select()
    try {
      const page = await api.conversations.messages(conversationId, { limit: MESSAGES_PER_PAGE })
      if (!isCurrent()) return
      const stored = toChatItems(page.items)
      const { items: shown, handedBack: waiting, sendWaiting } = core.facts()
      // The question that waits for this is not unsent.
      const { items, handedBack } = sendWaiting
        ? { items: withStored(shown, stored), handedBack: waiting }
        : showTalk(core, conversationId, { stored, shown })
      const hasOlder = items[0]?.serverId !== stored[0]?.id
      core.change({ items, handedBack, ...(!hasOlder && { messagesCursor: page.nextCursor }) })
    } catch {
      // The old messages stay; the conversation carries its summary all the same.
    }
  }

  return {
    run: fold,

    async compact() {
      if (isBusy(core.facts())) return 'error'
      core.change({ phase: 'connecting', compacting: true })
      try {
        const outcome = await fold()
        if (outcome === 'ok') toast(translate('已压缩上下文'))
        return outcome
      } finally {
        core.change({ phase: 'idle', compacting: false })
      }
    },

    toggleAutoCompact(on) {
      core.change({ autoCompact: on })
      if (acceptsLocalData(userId)) deviceStorage.set(autoCompactPrefKey(userId), on ? '1' : '0')
    },

    async fetchContextInsight() {
      const { conversation } = core.facts()
      if (!conversation) return null
      return api.conversations.contextInsight(conversation.id).catch(() => null)
    },
  }
}
