import type { ChatItem, ChatMessage, MessageContent } from '../../core/api/types'
import { localItemId } from './conversationRules'

/** What the backend stores as the text of an answer that consists of pictures. */
const PICTURE_TEXT = '[图片]'

type Body = Pick<ChatItem, 'content' | 'images' | 'files' | 'genImages'>

export function fromMessageContent(content: MessageContent): Body {
  if (typeof content === 'string') return { content }
  if ('genImages' in content && content.genImages.length > 0) {
    return { content: answerText(content.text, true), genImages: content.genImages }
  }
  const { images, files } = { images: undefined, files: undefined, ...content }
  return {
    content: content.text,
    ...(images?.length && { images }),
    ...(files?.length && {
      files: files.map(({ name, type, chars, docFileId }) => ({
        name,
        type,
        chars,
        ...(docFileId && { docFileId }),
      })),
    }),
  }
}

export const answerText = (text: string, hasPictures: boolean): string =>
  hasPictures && text === PICTURE_TEXT ? '' : text

/** Stored messages as the page shows them: questions and answers, none of them written to by this page. */
export function toChatItems(messages: readonly ChatMessage[]): ChatItem[] {
  return messages.flatMap(message => {
    const { id, role, requestId, status, model, usage, reasoning, sources } = message
    if (role !== 'user' && role !== 'assistant') return []
    const item: ChatItem = {
      id,
      serverId: id,
      ...(requestId && { requestId }),
      role,
      ...fromMessageContent(message.content),
      ...(status === 'streaming' ? { status: 'completed', isUnderway: true } : { status }),
      model,
      usage: usage ?? null,
      ...(reasoning && { reasoning }),
      ...(sources?.length && { sources }),
      ...(message.searchStatus && { searchStatus: message.searchStatus }),
      ...(message.stateboard && { stateboard: message.stateboard }),
      createdAt: message.createdAt,
    }
    return [item]
  })
}

/** Local ids begin anew with every page: a cached one could meet a new message of the same name. */
export const itemsFromCache = (items: readonly ChatItem[]): ChatItem[] =>
  items.map(item => ({ ...item, id: item.serverId ?? localItemId(item.role === 'user' ? 'u' : 'a') }))

/**
 * Whether both are one message. A stopped turn learns the ids of its messages late, if at all: the request tells
 * until then.
 */
export const isSameMessage = (one: ChatItem, other: ChatItem): boolean =>
  one.serverId && other.serverId
    ? one.serverId === other.serverId
    : one.requestId !== undefined && one.requestId === other.requestId && one.role === other.role

/**
 * The latest messages as the server has them, with the older ones that the page shows, and what only the page has
 * behind what it stood behind. Its own versions stay: they have the pictures, and draw nothing anew.
 */
export function withStored(shown: readonly ChatItem[], stored: readonly ChatItem[]): readonly ChatItem[] {
  const isStored = (item: ChatItem) => stored.some(other => isSameMessage(item, other))
  // Some servers give a question another id when its answer is there.
  const isRenamed = (item: ChatItem) => !isStored(item) && isStored({ ...item, serverId: undefined })
  const first = shown.findIndex(isStored)
  const latest = stored.map(item => {
    const own = shown.find(other => isSameMessage(other, item))
    const isSame = own?.serverId && !own.isUnderway && own.status === item.status
    return own ? (isSame ? own : { ...item, id: own.id }) : item
  })
  const earlier = shown.slice(0, Math.max(0, first)).filter(item => !isRenamed(item))
  const merged = [...earlier, ...latest]
  for (const [index, item] of shown.entries()) {
    if (index < first || item.serverId || isStored(item)) continue
    const before = shown.slice(0, index).findLast(other => merged.some(({ id }) => id === other.id))
    merged.splice(before ? merged.findIndex(({ id }) => id === before.id) + 1 : merged.length, 0, item)
  }
  return merged
}
