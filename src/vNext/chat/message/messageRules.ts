import type { ChatItem } from '../../core/api/types'
import { translate } from '../../core/i18n/translate'
import { stripChoiceList } from '../../roleplay/replyChoices'
import { storyOf } from '../../roleplay/stateBoard'
import { formatDateTime, formatGroupedNumber, formatMoney } from '../../shell/kit/format'
import type { MessageMetaToggles } from '../../shell/kit/theme/appearancePrefs'
import { prepareMarkdown } from '../LazyMarkdown'

export interface TextCuts {
  /** The state board is shown above the composer, not in the text. */
  readonly board: boolean
  /** The numbered options are shown as chips. */
  readonly options: boolean
}

interface AnswerParts extends Pick<ChatItem, 'content' | 'sources'> {
  readonly isStreaming: boolean
}

/** An answer as the renderer takes it. */
export function answerMarkdown({ content, isStreaming, sources }: AnswerParts, cuts: TextCuts): string {
  const story = cuts.board ? storyOf(content, isStreaming) : content
  return prepareMarkdown(cuts.options && !isStreaming ? stripChoiceList(story) : story, sources, isStreaming)
}

/** What has failed or was stopped before its first word shows that alone. */
export function hasBubble({ status, content, images, files, genImages }: ChatItem): boolean {
  const hasMedia = Boolean(images?.length || files?.length || genImages?.length)
  const hasEndedEarly = status === 'failed' || status === 'cancelled'
  return !hasEndedEarly || content.trim() !== '' || hasMedia
}

/** Whether the answer's figures are known and may be shown. */
export const hasAnswerMeta = ({ status, usage }: ChatItem): boolean =>
  status !== 'failed' && (status !== 'streaming' || Boolean(usage))

export function answerMeta(item: ChatItem, modelName: string, shown: MessageMetaToggles): string[] {
  const { content, usage, firstTokenMs, createdAt } = item
  return [
    shown.showModelName && modelName,
    shown.showWordCount && content && translate('{n} 字', { n: content.length }),
    shown.showTokens &&
      usage &&
      translate('{in} 输入 / {out} 输出 tokens', {
        in: formatGroupedNumber(usage.inputTokens),
        out: formatGroupedNumber(usage.outputTokens),
      }),
    shown.showCost && usage && formatMoney(usage.costMicrounits),
    shown.showFirstTokenLatency &&
      firstTokenMs !== undefined &&
      translate('首字 {s}s', { s: (firstTokenMs / 1000).toFixed(1) }),
    shown.showTimestamp && formatDateTime(createdAt),
  ].filter(part => typeof part === 'string' && part !== '') as string[]
}

export function questionMeta({ content, createdAt }: ChatItem, shown: MessageMetaToggles): string[] {
  const length = shown.showWordCount && content && translate('{n} 字', { n: content.length })
  const time = shown.showTimestamp && formatDateTime(createdAt)
  return [length, time].filter(part => typeof part === 'string' && part !== '') as string[]
}

const SEARCH_NOTES = new Map([
  ['unconfigured', '联网搜索暂未开通'],
  ['error', '联网搜索本次未成功'],
])

/** What the reader of a finished answer should know of it, as text keys. */
export function answerNotes({ role, status, searchStatus, finishReason }: ChatItem): string[] {
  if (role !== 'assistant' || status !== 'completed') return []
  const search = SEARCH_NOTES.get(searchStatus ?? '')
  return [
    ...(search ? [search] : []),
    ...(finishReason === 'length' ? ['回答因长度上限被截断，可压缩上下文后继续'] : []),
  ]
}

export interface ErrorOffer {
  readonly compact: boolean
  /** The label of the plain retry, as a text key; none when trying again cannot help. */
  readonly retry: string | null
  readonly note: string | null
}

/** What a failed message offers, by its error and whether the conversation has a history to compact. */
export function errorOffer(error: NonNullable<ChatItem['error']>, canCompact: boolean): ErrorOffer {
  const compact = error.retryable && Boolean(error.compactHint) && canCompact
  const note = compact
    ? '压缩会把较早的对话总结成一段摘要，保留结论与要求，这样模型不必每次都重读全部历史。'
    : error.compactHint && !canCompact
      ? '这条对话还没有可压缩的历史，可把提问或文档拆短一些，或换一个上下文更大的模型再试。'
      : null
  return { compact, retry: error.retryable ? (compact ? '直接重试' : '重试') : null, note }
}

/** A question that the server is not known to have: it can be taken back. */
export const isUnsent = ({ role, serverId, requestId }: ChatItem): boolean =>
  role === 'user' && !serverId && !requestId

export function unsentQuestionOf(items: readonly ChatItem[], answer: ChatItem): ChatItem | undefined {
  const question = items[items.indexOf(answer) - 1]
  return question && isUnsent(question) ? question : undefined
}

/** When the message was made; now when the time cannot be read. */
export function startedAtOf({ createdAt }: ChatItem): number {
  const time = Date.parse(createdAt)
  return Number.isNaN(time) ? Date.now() : time
}
