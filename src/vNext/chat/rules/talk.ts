import type { ChatItem } from '../../core/api/types'
import { API_ERROR_CODES, type ApiError, createApiError } from '../../core/errors'
import { translate } from '../../core/i18n/translate'
import { onDeviceClock } from '../../core/serverClock'
import { type AskedTurn, storedQuestionOf, turnWithoutRequest } from './askedTurns'
import { withStored } from './chatItems'

type Items = readonly ChatItem[]

interface Moment {
  readonly now: number
  /** How long a silent server may still be at work on an answer. */
  readonly patienceMs: number
  /** The messages are the device's copy, which proves nothing. */
  readonly isCopy: boolean
}

type Fate =
  /** The server has it, and its end. */
  | 'over'
  /** The answer may still come. */
  | 'awaited'
  /** It stands where it was asked, to be sent again. */
  | 'unsent'
  /** The composer takes it back. */
  | 'handedBack'
  /** Nothing is added for it; its key serves whoever asks the same again. */
  | 'hidden'

interface Judged {
  readonly turn: AskedTurn
  /** The stored messages that belong to it. */
  readonly own: Items
  readonly fate: Fate
}

/**
 * A conversation as the page shows it: the server's latest messages, and what only this device knows, each where it
 * was asked. `shown` is what the page has of it so far.
 */
export function readTalk(
  shown: Items,
  stored: Items,
  turns: readonly AskedTurn[],
  moment: Moment,
): { readonly items: Items; readonly judged: readonly Judged[]; readonly awaited: readonly AskedTurn[] } {
  const judged: Judged[] = []
  const isTaken = (item: ChatItem) =>
    judged.some(({ own }) => own.includes(item)) ||
    turns.some(
      turn =>
        storedQuestionOf(turn) === item.id || (turn.requestId !== null && turn.requestId === item.requestId),
    )
  const judge = (turn: AskedTurn) => {
    const own = messagesOf(turn, stored, isTaken)
    judged.unshift({ turn, own, fate: fateOf(turn, own, shown, moment) })
  }
  // Of two questions of the same words, the later one has the later message.
  for (const turn of turns.toReversed()) judge(turn)
  // The copy of a question that failed looks the same.
  const elsewhere = moment.isCopy ? null : askedElsewhere(stored, moment.now)
  const isKnown = judged.some(({ own }) => own.some(({ id }) => id === elsewhere?.question?.serverId))
  if (elsewhere && !isKnown) judge(elsewhere)

  const left = shown.flatMap(item => judged.reduce<ChatItem[]>(namedBy, [item]))
  const items = judged.reduce(withTurn, withStored(left, stored))
  const isWaiting = ({ turn, own, fate }: Judged) =>
    fate === 'awaited' && items.some(item => item.status === 'streaming' && isAnswerOf(turn, own)(item))
  const awaited = judged.filter(isWaiting)
  // Nobody waits any more for an answer that never ended.
  const isForgotten = (item: ChatItem) =>
    item.status === 'streaming' && !awaited.some(({ turn, own }) => isAnswerOf(turn, own)(item))
  return {
    items: items.map(item => (isForgotten(item) ? { ...item, status: 'cancelled' } : item)),
    judged,
    awaited: awaited.map(({ turn }) => turn),
  }
}

const isAnswerOf =
  ({ answerId }: AskedTurn, own: Items) =>
  ({ id, serverId }: ChatItem): boolean =>
    id === answerId || own.some(other => other.id === serverId)

/**
 * The server tells its name for a turn with the first sign of life. Until then a question is known by its words, by
 * what is attached to it, and by its place: clocks of devices are often wrong.
 */
function messagesOf(turn: AskedTurn, stored: Items, isTaken: (item: ChatItem) => boolean): Items {
  const { stage, requestId, request, question, known, foreign = [] } = turn
  const asked = storedQuestionOf(turn)
  if (stage === 'failed') return stored.filter(({ id }) => id === asked)
  const named = stored.filter(item => requestId !== null && item.requestId === requestId)
  if (named.length > 0) return named

  const { content, regenerateOfMessageId: regenerateOf } = request
  const isNew = (item: ChatItem) => !known.includes(item.id) && !foreign.includes(item.id) && !isTaken(item)
  const lastKnown = stored.findLastIndex(({ id }) => known.includes(id))
  const start = stored.findLastIndex((item, index) => {
    if (regenerateOf) return item.id === regenerateOf
    if (item.role !== 'user' || item.content.trim() !== content.trim()) return false
    if (asked) return item.id === asked && item.status !== 'failed'
    return index > lastKnown && isNew(item) && (!question || attachedTo(item) === attachedTo(question))
  })
  const first = stored[start]
  if (!first) return []
  const next = stored.findIndex(({ role }, index) => index > start && role === 'user')
  const answers = stored.filter((item, index) => {
    const isNext = index > start && (next < 0 || index < next)
    return isNew(item) && (isNext || (item !== first && item.requestId && item.requestId === first.requestId))
  })
  return regenerateOf ? answers : [first, ...answers]
}

const attachedTo = ({ images = [], imagesOmitted = 0, files = [] }: ChatItem): string =>
  [images.length + imagesOmitted, ...files.map(({ name }) => name)].join()

function fateOf(turn: AskedTurn, own: Items, shown: Items, moment: Moment): Fate {
  const { stage, question, request, conversationId, isWhole } = turn
  // The answer on the page says so itself.
  if (stage === 'failed') return 'hidden'
  const hasEnded = own.some(
    ({ role, status, isUnderway }) => status === 'failed' || (role === 'assistant' && !isUnderway),
  )
  if (hasEnded) return 'over'
  const mayCome = moment.now < lastSignOf(turn) + moment.patienceMs
  if (own.length > 0) {
    // Remembered, a question that was stopped is not waited for again.
    return mayCome ? (stage === 'stopped' ? 'hidden' : 'awaited') : 'over'
  }
  if (stage === 'asked' && mayCome) return 'awaited'

  // A retry by the composer has words of its own, which a stored question answered anew has not.
  const isOwn = question ? !question.serverId : request.retryImageIndexes !== undefined
  const hasWords = isOwn && (isWhole || request.content !== '')
  if (stage === 'returned' || !hasWords) return mayCome || moment.isCopy ? 'hidden' : 'over'
  if (stage === 'stopped') {
    // It stays as it is until its conversation is left, and the server may have kept it.
    if (shown.some(({ id }) => id === question?.id)) return 'hidden'
    return moment.isCopy ? 'unsent' : 'handedBack'
  }
  return isWhole && question && conversationId !== null ? 'unsent' : 'handedBack'
}

/** When the turn last gave a sign of life. How far the clocks are apart may become known while it is awaited. */
const lastSignOf = ({ heardAt, storedAt }: AskedTurn): number =>
  storedAt === undefined ? heardAt : Math.min(heardAt, onDeviceClock(storedAt))

/** What the page shows of a turn takes the names that the server has given, or goes where that is over. */
function namedBy(items: ChatItem[], { turn, own, fate }: Judged): ChatItem[] {
  return items.flatMap(item => {
    if (item.serverId || (item.id !== turn.answerId && item.id !== turn.question?.id)) return item
    const stored = own.findLast(({ role }) => role === item.role)
    if (!stored) return fate === 'over' || fate === 'handedBack' ? [] : item
    return { ...item, serverId: stored.id, ...(stored.requestId && { requestId: stored.requestId }) }
  })
}

/** Adds what the server lacks of the turn. */
function withTurn(items: Items, { turn, own, fate }: Judged): Items {
  const { question, answerId } = turn
  const isOpen = ({ isUnderway, serverId }: ChatItem) => isUnderway && own.some(({ id }) => id === serverId)
  const isInVain = ({ id, status }: ChatItem) =>
    id === answerId && status === 'streaming' && fate === 'unsent'
  const status = fate === 'awaited' ? 'streaming' : 'cancelled'
  const marked = items.map((item): ChatItem => {
    if (isInVain(item)) return newAnswer(turn, fate)
    return isOpen(item) ? { ...item, status } : item
  })
  const isHere = items.some(({ id, serverId }) => id === answerId || (id === question?.id && !serverId))
  if (isHere || (fate !== 'awaited' && fate !== 'unsent')) return marked

  const has = (role: ChatItem['role']) => own.some(item => item.role === role)
  const added = [
    ...(question && !has('user') && !storedQuestionOf(turn) ? [question] : []),
    ...(has('assistant') ? [] : [newAnswer(turn, fate)]),
  ]
  return marked.toSpliced(placeOf(marked, turn, own), 0, ...added)
}

function newAnswer(
  { answerId, question, heardAt, requestId, stage, failure }: AskedTurn,
  fate: Fate,
): ChatItem {
  const answer = {
    id: answerId,
    role: 'assistant',
    content: '',
    createdAt: question?.createdAt ?? new Date(heardAt).toISOString(),
    ...(requestId !== null && { requestId }),
  } as const
  if (fate === 'awaited') return { ...answer, status: 'streaming' }
  if (stage === 'stopped') return { ...answer, status: 'cancelled' }
  return { ...answer, status: 'failed', error: failure ?? interrupted() }
}

/** Behind the message that is answered; a question behind all that was there before it. What is here alone keeps its order. */
function placeOf(items: Items, turn: AskedTurn, own: Items): number {
  const { request, question, known } = turn
  const anchor = request.regenerateOfMessageId ?? storedQuestionOf(turn) ?? own[0]?.id
  const askedAt = Date.parse(question?.createdAt ?? '')
  const isBefore = ({ serverId, createdAt }: ChatItem) =>
    serverId !== undefined && (serverId === known.at(-1) || onDeviceClock(createdAt) < askedAt)
  const last = items.findLastIndex(item => (anchor ? item.serverId === anchor : isBefore(item)))
  const next = items.findIndex(
    ({ serverId, role }, index) => index > last && serverId !== undefined && (anchor || role === 'user'),
  )
  return next < 0 ? items.length : next
}

export const interrupted = (): ApiError =>
  createApiError({
    code: API_ERROR_CODES.STREAM_INTERRUPTED,
    message: translate('连接中断，回答未完成'),
    retryable: true,
  })

/** The last question, if another tab or device may be waiting for its answer: the server has no end of it. */
export function askedElsewhere(items: Items, now: number): AskedTurn | null {
  const last = items.at(-1)
  const question = items.findLast(({ role }) => role === 'user')
  const isOpen = last === question ? last?.status === 'completed' : last?.isUnderway
  if (!question?.serverId || !last || !isOpen) return null
  return turnWithoutRequest({
    content: question.content,
    key: `stored-${question.serverId}`,
    answerId: `local-a-${question.serverId}`,
    question,
    requestId: last.requestId ?? null,
    heardAt: now,
    storedAt: last.createdAt,
    known: items.slice(0, items.indexOf(question)).flatMap(({ serverId }) => serverId ?? []),
  })
}
