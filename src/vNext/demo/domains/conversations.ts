/*
 * Serves conversations and their messages out of the shared demo state: records sit in the array
 * `state.conversations`, their messages in the map `state.messages` under the conversation's id.
 * Queries run inside `read`, changes inside `write`, and changes that take a key inside
 * `writeOnce`, all three supplied by the context. A change assigns a new array and new records
 * instead of editing the present ones. Compaction, insight, search and the handling of a settings
 * patch are passed on to helpers in `talks`, while lookup, listing order and paging are settled
 * here.
 */
import type { QichuanApi } from '../../core/api/QichuanApi'
import type { ChatMessage, Conversation, ConversationQuery, Page, PageQuery } from '../../core/api/types'
import type { DemoContext } from '../engine/context'
import { notFoundError, refusal } from '../engine/errors'
import { randomUuid } from '../engine/ids'
import { EMPTY_PAGE } from '../engine/paging'
import { PLAIN_CONVERSATION } from '../shared/constants'
import { cutText } from '../shared/cutText'
import { requireConversation } from '../shared/records'
import { compactConversation } from './talks/compaction'
import { contextInsight } from './talks/insight'
import { withText } from './talks/messageText'
import { searchMessages } from './talks/search'
import { checkConversationPatch, patchedConversation } from './talks/settings'

/**
 * Bounds the title of a duplicate, which grows by a suffix each time a copy is copied.
 */
const MAX_TITLE_LENGTH = 120

/** The conversations and their messages. */
export function createConversationsDomain(context: DemoContext) {
  const { state, read, write, writeOnce, nowText, userId } = context

  // A conversation without an entry in the map, such as one just created, has no messages. An
  // unknown id gives the same empty list, so callers that care must look the conversation up
  // themselves.
  const messagesOf = (conversationId: string): readonly ChatMessage[] =>
    state.messages.get(conversationId) ?? []

  function findMessage(conversationId: string, messageId: string): ChatMessage {
    const message = messagesOf(conversationId).find(({ id }) => id === messageId)
    if (!message) throw notFoundError('消息')
    return message
  }

  function findScene(presetId: string) {
    const scene = state.presets.find(({ id, kind }) => id === presetId && kind === 'scene')
    // A scene without an owner must be published, while an owned one is open to its owner alone,
    // whatever its status. When nothing was found, `scene?.ownerUserId` is undefined and not null,
    // so the second branch runs and the `!scene` test below decides.
    const isUsable =
      scene?.ownerUserId === null ? scene.status === 'published' : scene?.ownerUserId === userId
    if (!scene || !isUsable) throw refusal(404, 'PRESET_NOT_FOUND', '场景不存在或已下架')
    return scene
  }

  function listed({ kind, excludeDivination }: ConversationQuery): Conversation[] {
    // Whether a conversation is a divination isn't stored on it but follows from the card that its
    // `characterId` names, so the set is built anew from the present cards on each call.
    const divinationCards = new Set(
      state.roleplay.cards.flatMap(card => (card.divinationKind ? [card.id] : [])),
    )
    const isDivination = (conversation: Conversation) =>
      conversation.kind === 'roleplay' && divinationCards.has(conversation.characterId ?? '')
    const matching = state.conversations.filter(conversation => {
      // The order matters: 'divination' is a derived kind whose conversations are stored as
      // 'roleplay', so it must be answered before the plain comparison, which would match none of
      // them. A conversation without a kind counts as 'chat'.
      if (kind === undefined) return true
      if (kind === 'divination') return isDivination(conversation)
      if ((conversation.kind ?? 'chat') !== kind) return false
      return !(kind === 'roleplay' && excludeDivination && isDivination(conversation))
    })
    // Both halves keep the order of the state, where new conversations and copies are put in
    // front.
    return [...matching.filter(({ pinned }) => pinned), ...matching.filter(({ pinned }) => !pinned)]
  }

  return {
    conversations: {
      list: (query = {}) =>
        read((): Page<Conversation> => ({ items: listed(query), nextCursor: null }), {
          emptyValue: EMPTY_PAGE,
        }),

      create: (input, key) =>
        writeOnce('conversation.create', key, input, () => {
          // An unusable preset throws here, before anything is stored. The scene then lends its
          // name, unless a title was given, and its body as the system prompt.
          const scene = input.presetId === undefined ? null : findScene(input.presetId)
          const conversation: Conversation = {
            ...PLAIN_CONVERSATION,
            id: randomUuid(),
            title: input.title ?? scene?.name ?? '新对话',
            model: input.model,
            presetId: scene?.id ?? null,
            lastMessagePreview: null,
            systemPrompt: scene?.body ?? null,
            createdAt: nowText(),
            updatedAt: nowText(),
          }
          state.conversations = [conversation, ...state.conversations]
          return conversation
        }),

      get: conversationId => read(() => requireConversation(state, conversationId)),

      update: (conversationId, patch) =>
        write(() => {
          const conversation = requireConversation(state, conversationId)
          // Runs before any assignment, so a patch refused here leaves the list as it was.
          checkConversationPatch(state, conversation, patch)
          const patched = patchedConversation(conversation, patch, nowText())
          // Swapping the record by identity keeps its place in the list.
          state.conversations = state.conversations.map(other => (other === conversation ? patched : other))
          return patched
        }),

      duplicate: (conversationId, key) =>
        writeOnce('conversation.duplicate', key, { conversationId }, () => {
          const original = requireConversation(state, conversationId)
          // The spread carries over the model, the scene and the other settings; the fields after
          // it override what must differ, so a copy of a pinned conversation starts unpinned.
          const copy: Conversation = {
            ...original,
            id: randomUuid(),
            title: cutText(`${original.title}（副本）`, 0, MAX_TITLE_LENGTH),
            pinned: false,
            createdAt: nowText(),
            updatedAt: nowText(),
          }
          // Each message needs an id of its own and the id of the copy; otherwise both
          // conversations would hold messages that can't be told apart by id.
          const messages = messagesOf(conversationId).map(message => ({
            ...message,
            id: randomUuid(),
            conversationId: copy.id,
          }))
          state.messages.set(copy.id, messages)
          state.conversations = [copy, ...state.conversations]
          return copy
        }),

      remove: conversationId =>
        write(() => {
          // An id that matches nothing leaves the list with the same content and raises no error.
          state.conversations = state.conversations.filter(({ id }) => id !== conversationId)
        }),

      messages: (conversationId, query) =>
        read(() => messagePage(messagesOf(conversationId), query), { emptyValue: EMPTY_PAGE }),

      updateMessage: (conversationId, messageId, content) =>
        write(() => {
          // Trimming comes first, so text of blanks alone is refused, even for a message that
          // doesn't exist, and what gets stored has no outer blanks.
          const text = content.trim()
          if (text === '') throw refusal(400, 'EMPTY_MESSAGE', '消息内容不能为空')
          const message = findMessage(conversationId, messageId)
          const changed = { ...message, content: withText(message.content, text) }
          const messages = messagesOf(conversationId).map(other => (other === message ? changed : other))
          state.messages.set(conversationId, messages)
          return changed
        }),

      deleteMessage: (conversationId, messageId) =>
        write(() => {
          // Looking the message up first turns an unknown id into a not-found error, where the
          // filter alone would pass over it silently.
          const message = findMessage(conversationId, messageId)
          state.messages.set(
            conversationId,
            messagesOf(conversationId).filter(other => other !== message),
          )
        }),

      contextInsight: conversationId =>
        read(() => contextInsight(messagesOf(requireConversation(state, conversationId).id))),

      compact: (conversationId, model, key) =>
        writeOnce('compact', key, { conversationId, model }, scenario => {
          // Decided before the conversation is looked up, so this scenario refuses without
          // touching the state.
          if (scenario === 'insufficient') {
            throw refusal(402, 'INSUFFICIENT_BALANCE', '可用余额不足，无法压缩上下文')
          }
          return compactConversation(context, requireConversation(state, conversationId), model)
        }),

      search: (q, conversationId) => read(() => searchMessages(state, q, conversationId)),
    },
  } satisfies Pick<QichuanApi, 'conversations'>
}

/** The messages before the cursor's, or the newest ones; the next page holds older ones still. */
function messagePage(messages: readonly ChatMessage[], query: PageQuery = {}): Page<ChatMessage> {
  // The cursor's own message is left out because `end` is exclusive; it was already the oldest
  // item of the page before.
  const end = query.cursor ? messages.findIndex(({ id }) => id === query.cursor) : messages.length
  // A cursor whose message has since been deleted ends the paging instead of starting over at the
  // newest message.
  if (end < 0) return EMPTY_PAGE
  // The limit is held between 1 and 200, with 50 as the default. With 120 messages the first page
  // is 70 to 119 and its cursor is the id at 70; the next is 20 to 69, and the last, 0 to 19, has
  // a null cursor.
  const start = Math.max(0, end - Math.min(200, Math.max(1, query.limit ?? 50)))
  const items = messages.slice(start, end)
  return { items, nextCursor: start > 0 ? (items[0]?.id ?? null) : null }
}
