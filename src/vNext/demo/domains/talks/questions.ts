/*
 * Takes up the question of a chat turn and keeps what is needed to ask a failed one again. `open`
 * compares the request with the record of its key, finds the failed message if there is one,
 * assembles and checks the prompt, and marks a retried message as in progress. The turn then runs
 * elsewhere, `recordChatUserMessage` stores its outcome, and `close` lifts the mark. The three
 * collections inside `createQuestions` are shared by these steps and live as long as the object it
 * returns. A retried question that is opened but not closed is refused from then on.
 */
import type {
  AttachmentFile,
  ChatMessage,
  ChatStreamRequest,
  MessageContent,
  OutgoingImage,
} from '../../../core/api/types'
import type { DemoContext } from '../../engine/context'
import { copyRecords } from '../../engine/copies'
import { refusal } from '../../engine/errors'
import { canonicalJson, isSameRequest } from '../../engine/idempotency'
import { messageText } from './messageText'

const MAX_IMAGES = 5
const MAX_FILES = 5
const MAX_FILE_CHARS = 200_000
const MAX_ALL_FILE_CHARS = 500_000

interface Attachments {
  images: OutgoingImage[]
  files: AttachmentFile[]
}

/** What a turn asks, with the texts of its files. */
export interface Prompt extends Attachments {
  content: string
}

/** What a turn left behind, so that the same request can be sent once more under its key. */
interface RetryRecord {
  /** The canonical request. */
  request: unknown
  messageId: string
  /**
   * The request id that the message got with this attempt. If the message bears another one later,
   * it was asked again under a different key and this record is out of date.
   */
  requestId: string
  prompt: Prompt
}

/** The question of a running turn. */
export interface Question {
  readonly request: ChatStreamRequest
  readonly key: string
  /** The stored question that this turn asks again. */
  readonly retried: ChatMessage | null
  readonly prompt: Prompt
}

export type Questions = ReturnType<typeof createQuestions>

const invalidRetry = (message: string) => refusal(400, 'INVALID_CHAT_RETRY', message)
const retryConflict = () => refusal(409, 'CHAT_RETRY_CONFLICT', '该提问已被另一端修改，请刷新后重试')

/** Keeps what the questions of this visit asked, so that failed ones can be asked again. */
export function createQuestions({ state, nowText }: DemoContext) {
  // By message id. The stored message keeps only the length of a file's text, so the full text has
  // to be held here to be sent again.
  const chatAttachmentStore = new Map<string, Attachments>()
  const chatRetryRecords = new Map<string, RetryRecord>()
  // Ids of the messages between `open` and `close`, so that two retries of one question cannot run
  // side by side.
  const chatRetriesInProgress = new Set<string>()

  // Gives the failed message that the request asks again, or null for a new question. It only
  // reads, so a refusal from here leaves nothing to undo.
  function findRetried(request: ChatStreamRequest, record: RetryRecord | undefined): ChatMessage | null {
    const { retryOfMessageId, retryExpectedRequestId } = request
    const choosesAttachments =
      request.retryImageIndexes !== undefined || request.retryFileIndexes !== undefined
    if (record && !isSameRequest(record.request, canonicalJson(request))) {
      throw refusal(409, 'IDEMPOTENCY_KEY_REUSED', '同一幂等键不能用于不同请求内容')
    }
    if (retryOfMessageId !== undefined && request.regenerateOfMessageId !== undefined) {
      throw invalidRetry('失败重试不能同时指定重答锚点')
    }
    if (choosesAttachments && retryOfMessageId === undefined) {
      throw invalidRetry('选择原附件必须指定失败提问')
    }

    // A request without `retryOfMessageId` is still a retry when its key has a record: the client
    // has sent the same request again.
    const messageId = retryOfMessageId ?? record?.messageId
    if (messageId === undefined) return null
    const message = state.messages.get(request.conversationId)?.find(({ id }) => id === messageId)
    // An unknown message has no role either, so this refuses it together with messages that are
    // not questions.
    if (message?.role !== 'user') throw refusal(404, 'MESSAGE_NOT_FOUND', '原失败提问不存在')
    if (message.status !== 'failed') {
      throw refusal(409, 'CHAT_RETRY_UNAVAILABLE', '该提问已完成，请刷新对话')
    }
    if (record && message.requestId !== record.requestId) throw retryConflict()
    // Indexes mean something only for one version of the attachments. With a record the version
    // was compared above; without one the client has to name it.
    if (!record && choosesAttachments) {
      if (!retryExpectedRequestId?.trim()) throw invalidRetry('选择原附件必须提供原请求版本')
      if (message.requestId !== retryExpectedRequestId) throw retryConflict()
    }
    return message
  }

  function assemblePrompt(
    request: Omit<ChatStreamRequest, 'content'> & { content?: string },
    retried: ChatMessage | null,
  ): Prompt {
    const { content, images = [], files = [], retryImageIndexes, retryFileIndexes } = request
    // Only an undefined `content` falls back to the earlier text; an empty string counts as given.
    if (!retried) return { content: content ?? '', images, files }
    const earlier = chatAttachmentStore.get(retried.id)
    return {
      content: content ?? messageText(retried.content),
      images: [...chooseEarlier(earlier?.images, retryImageIndexes, images), ...images],
      files: [...chooseEarlier(earlier?.files, retryFileIndexes, files), ...files],
    }
  }

  return {
    /** Takes up the question of a turn; `close` it when the turn has ended. */
    open(request: ChatStreamRequest, key: string): Question {
      const record = chatRetryRecords.get(key)
      const retried = findRetried(request, record)
      // With a record the whole prompt comes from the earlier attempt, as `findRetried` has
      // already made sure that the request is the same.
      const prompt = record ? record.prompt : assemblePrompt(request, retried)
      // Has to come before the mark is set: a refusal here returns no question, so nobody could
      // close it.
      checkPrompt(prompt, retried !== null)
      if (retried) {
        if (chatRetriesInProgress.has(retried.id)) {
          throw refusal(409, 'CHAT_RETRY_IN_PROGRESS', '该提问正在重试，请等待本次结果')
        }
        chatRetriesInProgress.add(retried.id)
      }
      return { request, key, retried, prompt: copyRecords(prompt) }
    },

    close({ retried }: Question): void {
      if (retried) chatRetriesInProgress.delete(retried.id)
    },

    /** Stores the question with the outcome of its turn; one that is asked again keeps its id and place. */
    recordChatUserMessage(
      { request, key, retried, prompt }: Question,
      outcome: { newId: string; requestId: string; status: 'completed' | 'failed' },
    ): ChatMessage {
      const { newId, requestId, status } = outcome
      const { conversationId } = request
      // A retry keeps its id and `createdAt`, and the message is replaced where it stands; a new
      // question goes to the end.
      const messageId = retried?.id ?? newId
      const message: ChatMessage = {
        id: messageId,
        conversationId,
        role: 'user',
        content: contentOf(messageId, prompt),
        status,
        model: null,
        requestId,
        usage: null,
        createdAt: retried?.createdAt ?? nowText(),
      }
      const messages = state.messages.get(conversationId) ?? []
      const isStored = messages.some(({ id }) => id === messageId)
      state.messages.set(
        conversationId,
        isStored ? messages.map(other => (other.id === messageId ? message : other)) : [...messages, message],
      )
      // Replaces the attachments of the attempt before, so later indexes count in the merged list.
      // If images a, b, c were retried with index 2 and a new d, the list is now c, d and index 0
      // means c.
      chatAttachmentStore.set(messageId, { images: prompt.images, files: prompt.files })
      // A completed retry is recorded too. Repeating it under its key then finds a message that is
      // no longer failed and is refused, instead of being stored as a new question.
      if (retried || status === 'failed') {
        chatRetryRecords.set(key, { request: canonicalJson(request), messageId, requestId, prompt })
      }
      return message
    },
  }
}

/** The attachments of the failed question that go along; new ones replace them unless some were chosen. */
function chooseEarlier<T>(
  earlier: readonly T[] = [],
  indexes: readonly number[] | undefined,
  sent: readonly T[],
): readonly T[] {
  // Without indexes, new attachments replace all earlier ones of that kind, and sending none keeps
  // them all. An empty index list differs from a missing one: it keeps none.
  if (indexes === undefined) return sent.length > 0 ? [] : earlier
  const isValid =
    Array.isArray(indexes) &&
    new Set(indexes).size === indexes.length &&
    indexes.every(index => Number.isInteger(index) && index >= 0 && index < earlier.length)
  if (!isValid) throw invalidRetry('原附件索引必须是无重复且未越界的非负整数')
  // Follows the order of the indexes, so [2, 0] gives the third and then the first.
  return indexes.flatMap(index => earlier.slice(index, index + 1))
}

function checkPrompt({ content, images, files }: Prompt, isRetry: boolean): void {
  if (images.length > MAX_IMAGES) {
    throw refusal(400, 'TOO_MANY_IMAGES', `每条消息最多 ${MAX_IMAGES} 张图片`)
  }
  if (files.length > MAX_FILES) throw refusal(400, 'TOO_MANY_FILES', `每条消息最多 ${MAX_FILES} 个文件`)
  // Checked on the merged prompt, kept files included. Three files of 180,000 each pass the single
  // limit, but their 540,000 exceed the total.
  const lengths = files.map(({ text }) => text.length)
  if (
    lengths.some(length => length > MAX_FILE_CHARS) ||
    lengths.reduce((sum, length) => sum + length, 0) > MAX_ALL_FILE_CHARS
  ) {
    throw refusal(400, 'FILE_TOO_LARGE', '文件正文超过单文或合计上限')
  }
  if (isRetry && content === '' && images.length === 0 && files.length === 0) {
    throw refusal(400, 'EMPTY_MESSAGE', '消息不能为空')
  }
}

/** The question as the conversation keeps it: pictures show at once, of files only what describes them. */
function contentOf(messageId: string, { content, images, files }: Prompt): MessageContent {
  if (images.length === 0 && files.length === 0) return content
  return {
    text: content,
    ...(images.length > 0 && {
      images: images.map(({ dataUrl }, index) => ({
        id: `${messageId}-image-${index}`,
        url: dataUrl,
        dataUrl,
      })),
    }),
    ...(files.length > 0 && {
      files: files.map(({ name, type, text, docFileId }) => ({
        name,
        type,
        chars: text.length,
        ...(docFileId !== undefined && { docFileId }),
      })),
    }),
  }
}
