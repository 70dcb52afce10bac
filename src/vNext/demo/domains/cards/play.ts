import type { QichuanApi } from '../../../core/api/QichuanApi'
import type { ChatMessage, Conversation, TimelineSegment, UsageRecord } from '../../../core/api/types'
import type { DemoContext } from '../../engine/context'
import { notFoundError, refusal } from '../../engine/errors'
import { randomUuid } from '../../engine/ids'
import { PLAIN_CONVERSATION } from '../../shared/constants'
import { cutText } from '../../shared/cutText'
import { chargeUsage } from '../../shared/money'
import type { StoredCard } from '../../state/types'
import { DEMO_DIVINATIONS } from './divinations'
import { assertRoleplayAttested, findCard, isVisibleTo, PLAYER_NAME } from './records'
import { publicCardView } from './views'

const PREVIEW_LENGTH = 40

/** The newest messages are never folded, and few others are not worth a segment. */
const UNFOLDED_TAIL = 6
const MIN_FOLD = 4
const MAX_FOLD = 16

type Bill = Pick<UsageRecord, 'inputTokens' | 'outputTokens' | 'costMicrounits' | 'durationMs'>

const TIMELINE_BILL: Bill = { inputTokens: 800, outputTokens: 160, costMicrounits: 2000, durationMs: 900 }
const MEMORY_BILL: Bill = { inputTokens: 600, outputTokens: 120, costMicrounits: 1500, durationMs: 800 }

/** Card texts name both sides by placeholders. */
const openingOf = ({ firstMes, name }: StoredCard) =>
  firstMes.replace(/\{\{\s*(char|user)\s*\}\}/gi, (_, side: string) =>
    side.toLowerCase() === 'char' ? name : PLAYER_NAME,
  )

/** What happens in the conversations with a card. */
export function createPlayOperations(context: DemoContext) {
  const { state, userId, read, writeOnce, nowText } = context
  const { roleplay } = state

  const messagesOf = ({ id }: Conversation): readonly ChatMessage[] => state.messages.get(id) ?? []

  function findStory(conversationId: string): Conversation {
    const story = state.conversations.find(({ id, kind }) => id === conversationId && kind === 'roleplay')
    if (!story) throw notFoundError('会话')
    return story
  }

  const charge = ({ model }: Conversation, bill: Bill) =>
    chargeUsage(context, { requestId: randomUuid(), model, ...bill })

  const firstTextModel = () => state.models.find(({ capabilities }) => capabilities.includes('text'))?.id

  function openStory(card: StoredCard, model: string): Conversation {
    const opening = openingOf(card)
    const now = nowText()
    const conversation: Conversation = {
      ...PLAIN_CONVERSATION,
      id: randomUuid(),
      title: card.name,
      model,
      kind: 'roleplay',
      characterId: card.id,
      lastMessagePreview: cutText(opening, 0, PREVIEW_LENGTH),
      createdAt: now,
      updatedAt: now,
    }
    const greeting: ChatMessage = {
      id: randomUuid(),
      conversationId: conversation.id,
      role: 'assistant',
      content: opening,
      status: 'completed',
      model,
      requestId: null,
      usage: null,
      createdAt: now,
    }
    state.conversations = [conversation, ...state.conversations]
    state.messages.set(conversation.id, [greeting])
    return conversation
  }

  function countPlayer({ id }: StoredCard) {
    if (roleplay.playedByMe.has(id)) return
    roleplay.playedByMe.add(id)
    roleplay.players.set(id, (roleplay.players.get(id) ?? 0) + 1)
  }

  return {
    startConversation: (cardId, model, key) =>
      writeOnce('roleplay.conversation.start', key, { cardId, model: model ?? null }, () => {
        assertRoleplayAttested(state)
        const card = findCard(state, cardId, isVisibleTo(userId))
        const played =
          model ||
          roleplay.modelPreference ||
          roleplay.settings.defaultModel ||
          firstTextModel() ||
          'qichuan-demo'
        const conversation = openStory(card, played)
        countPlayer(card)
        return { conversation, character: publicCardView(state, card) }
      }),

    timeline: (conversationId, _model, key) =>
      writeOnce('roleplay.timeline', key, { conversationId }, () => {
        assertRoleplayAttested(state)
        const conversation = findStory(conversationId)
        const earlier = roleplay.timeline.get(conversationId) ?? []
        const folded = earlier.reduce((sum, { floorCount }) => sum + floorCount, 0)
        const foldable = messagesOf(conversation).length - folded - UNFOLDED_TAIL
        if (foldable < MIN_FOLD) throw refusal(400, 'TIMELINE_NOT_DUE', '剧情还不够长，暂时无需折叠')

        const floorCount = Math.min(MAX_FOLD, foldable)
        const segment: TimelineSegment = {
          id: randomUuid(),
          seq: earlier.length + 1,
          summary: `（演示纪要）双方在第 ${folded + 1}–${folded + floorCount} 楼推进了剧情：约定继续冒险，线索与关系都有了新变化。`,
          floorCount,
          createdAt: nowText(),
        }
        const segments = [...earlier, segment]
        roleplay.timeline.set(conversationId, segments)
        return {
          conversationId,
          segment,
          evictedSeqs: [],
          segments,
          ...charge(conversation, TIMELINE_BILL),
          conversation,
        }
      }),

    memoryDraft: (conversationId, _model, key) =>
      writeOnce('roleplay.memory-draft', key, { conversationId }, () => {
        assertRoleplayAttested(state)
        const conversation = findStory(conversationId)
        const floors = messagesOf(conversation).length
        if (floors < 2) throw refusal(400, 'MEMORY_NOT_READY', '剧情还太短，先聊一会儿再整理记忆')
        const draft = [
          '（演示起草）',
          `· 与「${conversation.title}」的冒险已进行 ${floors} 楼`,
          '· 双方建立了信任，约定继续同行',
          '· 手上线索：一封没有署名的信',
        ].join('\n')
        return { conversationId, draft, ...charge(conversation, MEMORY_BILL) }
      }),

    divination: conversationId =>
      read(() => {
        const conversation = findStory(conversationId)
        const card = roleplay.cards.find(({ id }) => id === conversation.characterId)
        const hasAsked = messagesOf(conversation).some(({ role }) => role === 'user')
        return card?.divinationKind && hasAsked ? DEMO_DIVINATIONS[card.divinationKind] : null
      }),
  } satisfies Partial<QichuanApi['roleplay']>
}
