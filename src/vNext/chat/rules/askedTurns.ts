import type { ChatItem } from '../../core/api/types'
import { onDeviceClock } from '../../core/serverClock'
import { acceptsLocalData, prepareItemsForCache } from '../../core/storage/caches'
import { unfinishedStorage } from '../../core/storage/safe'
import { localItemId } from './conversationRules'

const ASKED_PREFIX = 'qc.vnext.chat.asked.'

/** A server that has been silent for so long is not at work on the answer any more. */
export const ANSWER_PATIENCE_MS = 180_000

/**
 * A turn that the server was asked for and whose end this tab has not seen. The server goes on with it, and
 * charges it, when the page is left or the line breaks.
 */
export interface AskedTurn {
  readonly conversationId: string
  /** The idempotency key that it was sent under. */
  readonly key?: string
  /** The server's name for it, known with its first sign of life. */
  readonly requestId: string | null
  readonly heardAt: number
  /** The same by the server's clock, where only its messages tell of the turn. */
  readonly storedAt?: string
  /** What was asked; empty where another answer is wanted. */
  readonly text: string
  /** The question as the device keeps it; null when a stored message is answered anew. */
  readonly question: ChatItem | null
  readonly placeAfter: string | null
  /** The stored messages of the talk when it was asked. */
  readonly known: readonly string[]
}

const isAskedTurn = (value: unknown): value is AskedTurn => {
  if (typeof value !== 'object' || value === null) return false
  const { conversationId, heardAt, text, known } = value as Partial<AskedTurn>
  const isNamed = typeof conversationId === 'string' && typeof text === 'string'
  return isNamed && typeof heardAt === 'number' && Array.isArray(known)
}

function readAll(userId: string | null): readonly AskedTurn[] {
  const stored = userId && unfinishedStorage.getJson(ASKED_PREFIX + userId)
  return Array.isArray(stored) ? stored.filter(isAskedTurn) : []
}

function writeAll(userId: string, turns: readonly AskedTurn[]): void {
  if (turns.length > 0 && acceptsLocalData(userId)) unfinishedStorage.setJson(ASKED_PREFIX + userId, turns)
  else unfinishedStorage.remove(ASKED_PREFIX + userId)
}

const others = (userId: string, { conversationId, text }: AskedTurn) =>
  readAll(userId).filter(turn => turn.conversationId !== conversationId || turn.text !== text)

/** Latest first. */
export const readAsked = (userId: string | null, conversationId: string): readonly AskedTurn[] =>
  readAll(userId)
    .filter(turn => turn.conversationId === conversationId)
    .reverse()

/** A conversation has one for each question that may still be answered, and the latest. */
export function keepAsked(userId: string, turn: AskedTurn): void {
  const isNeeded = ({ conversationId, heardAt }: AskedTurn) =>
    conversationId !== turn.conversationId || heardAt > 0
  writeAll(userId, [...others(userId, turn).filter(isNeeded), turn])
}

export const forgetAsked = (userId: string, turn: AskedTurn): void => writeAll(userId, others(userId, turn))

export const forgetAskedOf = (userId: string, conversationId: string): void =>
  writeAll(
    userId,
    readAll(userId).filter(turn => turn.conversationId !== conversationId),
  )

/** The question without what only this page can hold. */
export const questionToKeep = (question: ChatItem | undefined): ChatItem | null =>
  (question && prepareItemsForCache([question])[0]) ?? null

/** The last turn of a talk that another tab or device may be waiting for: the server has it, but not its end. */
export function askedElsewhere(
  conversationId: string,
  items: readonly ChatItem[],
  now: number,
): AskedTurn | null {
  const last = items.at(-1)
  const question = items.findLast(({ role }) => role === 'user')
  const isOpen = last === question ? last?.status === 'completed' : last?.isUnderway
  if (!question?.serverId || !last || !isOpen) return null
  return {
    conversationId,
    requestId: last.requestId ?? null,
    heardAt: now,
    storedAt: last.createdAt,
    text: question.content,
    question: questionToKeep(question),
    placeAfter: null,
    known: items.slice(0, items.indexOf(question)).flatMap(({ serverId }) => serverId ?? []),
  }
}

/** When the turn last gave a sign of life. How far the clocks are apart may become known while it is followed. */
export const lastSignOf = ({ heardAt, storedAt }: AskedTurn): number =>
  storedAt === undefined ? heardAt : Math.min(heardAt, onDeviceClock(storedAt))

/** The messages of a talk that belong to the turn. */
export function itemsOfTurn(items: readonly ChatItem[], turn: AskedTurn): readonly ChatItem[] {
  const { requestId, question, known } = turn
  const start = items.findIndex(({ id }) => known.includes(id))
  return items.filter((item, index) => {
    if (requestId !== null && item.requestId === requestId) return true
    if (index < start || known.includes(item.id)) return false
    if (question === null) return requestId === null
    const asked = item.role === 'user' ? item : items[index - 1]
    return asked?.content.trim() === question.content.trim()
  })
}

/** "stored": the server has the question, but no end of the answer yet. */
export type TurnState = 'ended' | 'stored' | 'unknown'

export function stateOfTurn(items: readonly ChatItem[], turn: AskedTurn): TurnState {
  const own = itemsOfTurn(items, turn)
  const hasEnded = own.some(
    ({ role, status }) => status === 'failed' || (role === 'assistant' && status !== 'streaming'),
  )
  return hasEnded ? 'ended' : own.length > 0 ? 'stored' : 'unknown'
}

/** What the talk lacks of a turn that is being answered: the question, and the answer as far as it was seen. */
export function missingItems(
  items: readonly ChatItem[],
  turn: AskedTurn,
  seen: Pick<ChatItem, 'content' | 'reasoning'> = { content: '' },
): readonly ChatItem[] {
  const own = itemsOfTurn(items, turn)
  const lacks = (role: ChatItem['role']) => !own.some(item => item.role === role)
  const createdAt = turn.question?.createdAt ?? new Date(turn.heardAt).toISOString()
  return [
    ...(turn.question && lacks('user') ? [{ ...turn.question, id: localItemId('u') }] : []),
    ...(lacks('assistant')
      ? [{ createdAt, ...seen, id: localItemId('a'), role: 'assistant', status: 'streaming' } as const]
      : []),
  ]
}
