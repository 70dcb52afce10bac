import type { ChatItem, ChatMessage } from '../../core/api/types'
import { wasAnswered } from '../../core/errors'
import { translate } from '../../core/i18n/translate'
import { answerOf, removalOf } from '../../shell/kit/data/lostAnswer'
import { changeAsked, forgetAsked, keepAsked, readAsked, turnOfAnswer } from '../rules/askedTurns'
import { fromMessageContent } from '../rules/chatItems'
import { askedElsewhere } from '../rules/talk'
import type { ChatActions } from '../state/chatState'
import { type ChatCore, withItem } from './chatCore'
import { MESSAGES_PER_PAGE } from './compaction'
import { storedIdOf } from './storedIds'
import { withChangedQuestion } from './turnRequest'

/** What can be done to a single message. */
export function createMessageActions(
  core: ChatCore,
): Pick<ChatActions, 'editMessage' | 'deleteMessage' | 'takeBack'> {
  const { api, userId, clock, toast } = core

  /** A message as the server has it now; undefined where it is gone. */
  async function readMessage(conversationId: string, messageId: string): Promise<ChatMessage | undefined> {
    const known = core.facts().items.flatMap(({ serverId }) => serverId ?? [])
    const next = known[known.indexOf(messageId) + 1]
    const query = { limit: MESSAGES_PER_PAGE, ...(next && { cursor: next }) }
    const { items } = await api.conversations.messages(conversationId, query)
    return items.find(({ id }) => id === messageId)
  }

  /** Answers the id under which the server had the message, if it had it. */
  async function removeStored(message: ChatItem): Promise<string | undefined> {
    const { conversation } = core.facts()
    const serverId = await storedIdOf(core, message)
    if (!conversation || !serverId) return undefined
    await removalOf(
      api.conversations.deleteMessage(conversation.id, serverId),
      async () => (await readMessage(conversation.id, serverId)) === undefined,
    )
    toast(translate('已删除'))
    return serverId
  }

  function takeBack({ id }: ChatItem): boolean {
    const asked = readAsked(userId).find(({ question }) => question?.id === id)
    if (!asked) return false
    const { key, request, answerId, failure } = asked
    const isRefused = failure !== null && wasAnswered(failure)
    core.change(({ items, activeModelId, handedBack }) => ({
      items: items.filter(item => item.id !== id && item.id !== answerId),
      activeModelId: (!isRefused && request.model) || activeModelId,
      // The composer takes nothing while a message is on its way.
      handedBack: [...handedBack, { key, request, isRefused, isStored: false, ended: null }],
    }))
    return true
  }

  return {
    async editMessage({ id, serverId, role, content }, text) {
      const next = text.trim()
      if (!next) {
        toast(translate('消息内容不能为空'))
        return false
      }
      const { conversation } = core.facts()
      if (!conversation || !serverId) {
        toast(translate('该消息还没同步完成，稍后再试'))
        return false
      }
      if (next === content) return true
      try {
        await answerOf(api.conversations.updateMessage(conversation.id, serverId, next), async () => {
          const now = await readMessage(conversation.id, serverId)
          return now && fromMessageContent(now.content).content === next ? now : undefined
        })
      } catch (thrown) {
        core.report(thrown)
        return false
      }
      changeAsked(userId, turns =>
        turns.map(turn => {
          const isAsked = turn.question?.id === id || turn.request.retryOfMessageId === serverId
          return isAsked ? { ...turn, ...withChangedQuestion(turn, serverId, next) } : turn
        }),
      )
      // The sources stood for the old text.
      const unsourced = role === 'assistant' && { sources: [], searchStatus: 'none' as const }
      core.change(({ items }) => ({
        items: withItem(items, item => item.id === id || item.serverId === serverId, {
          content: next,
          ...unsourced,
        }),
      }))
      return true
    },

    async deleteMessage(message) {
      const { id, requestId, role } = message
      const unsent = readAsked(userId).find(({ answerId }) => answerId === id)?.question
      // Without its failed answer, nobody would see that the question was not sent.
      const isUnsent = unsent && !unsent.serverId && !message.requestId
      if (isUnsent && message.status === 'failed') return takeBack(unsent)
      const { conversation, items } = core.facts()
      const isAnswerTo = (item: ChatItem, index: number) =>
        items[index - 1]?.id === id || turnOfAnswer(userId, item.id)?.question?.id === id
      // The server stores the question with its answer: now it would come back.
      if (role === 'user' && items.some((item, at) => item.status === 'streaming' && isAnswerTo(item, at))) {
        toast(translate('该消息还没同步完成，稍后再试'))
        return false
      }
      let serverId: string | undefined
      try {
        serverId = await removeStored(message)
      } catch (thrown) {
        core.report(thrown)
        return false
      }
      // A deleted answer leaves its question, which would seem unsent while the server does not have it yet.
      const asked = readAsked(userId).find(
        turn => turn.question?.id === id || (serverId && requestId && turn.requestId === requestId),
      )
      // Without its question, a failed answer has nothing to try again, and a blank one nothing to say.
      const isOver = ({ status, content }: ChatItem) => status === 'failed' || content === ''
      const isAnswerToIt = (item: ChatItem) =>
        !serverId && role === 'user' && item.id === asked?.answerId && isOver(item)
      if (asked) forgetAsked(userId, asked.key)
      // Another conversation may have been opened meanwhile.
      if (core.facts().conversation?.id !== conversation?.id) return true
      core.change(({ items }) => ({
        items: items.filter(
          item => item.id !== id && (!serverId || item.serverId !== serverId) && !isAnswerToIt(item),
        ),
      }))
      // Nobody waits for an answer that was thrown away.
      const { items: left } = core.facts()
      const last = left.at(-1)
      const open = conversation && last?.role === 'user' && askedElsewhere(left, clock.now())
      const own = readAsked(userId).find(({ question }) => question?.id === last?.id)
      if (open) keepAsked(userId, { ...(own ?? open), conversationId: conversation.id, stage: 'stopped' })
      return true
    },

    takeBack,
  }
}
