import type { ChatItem, ChatStreamRequest, ConversationInput } from '../../core/api/types'
import { type ApiError, createApiError, endsAttempts } from '../../core/errors'
import type { IdempotentAction } from '../../core/idempotency'
import { prepareItemsForCache } from '../../core/storage/caches'
import { unfinishedStorage } from '../../core/storage/safe'
import { forgetWithUser } from '../../core/userMemory'
import { localItemId } from './conversationRules'
import { takeEarlierNotes } from './earlierNotes'

// What becomes of a question, from the press of "send" to its answer. Each has one record, known by its idempotency
// key and kept until the server has the question and its end. Everything else is read from these records and from
// the server's messages: `talk.ts` says what shows where.

const ASKED_PREFIX = 'qc.vnext.chat.unsent.v2.'

/** A server that has been silent for so long is not at work on the answer any more. */
export const ANSWER_PATIENCE_MS = 180_000

/**
 * One turn as it was first sent. The backend takes a repeated key only with the very same content, so a
 * retry sends this again, whatever model or settings are chosen by then.
 */
export interface Turn {
  /** Its idempotency key. */
  readonly key: string
  readonly request: Omit<ChatStreamRequest, 'conversationId'>
  /** For the first turn of a new chat. */
  readonly creation: { readonly action: IdempotentAction; readonly input: ConversationInput } | null
  /** False collects the answer and shows it whole. */
  readonly isLive: boolean
  /** Its own question, with the server's id once that has stored it; null where a stored message is answered anew. */
  readonly question: ChatItem | null
  /** What a failed question becomes once it is answered. */
  readonly questionChange: Partial<Pick<ChatItem, 'content' | 'images' | 'files'>>
}

/** What the server has of the question before it is answered. */
export const storedQuestionOf = ({ request, question }: Turn): string | undefined =>
  request.retryOfMessageId ?? question?.serverId

export type Stage =
  /** The server does not have it, as far as this device knows. */
  | 'unsent'
  /** The server may be at work on it, and goes on when the page is left or the line breaks. */
  | 'asked'
  /** The server has stored it, and failed. Its answer offers the retry, until the conversation is left. */
  | 'failed'
  /** Nobody waits for the answer any more. */
  | 'stopped'
  /** The composer has taken the question back. */
  | 'returned'

export interface AskedTurn extends Turn {
  readonly stage: Stage
  /** Null while a new chat has no conversation. */
  readonly conversationId: string | null
  /** The item of the answer. */
  readonly answerId: string
  /** False where it cannot be sent again as it was: its pictures went with the page, or it came back after "stop". */
  readonly isWhole: boolean
  /** Why the page stopped waiting. */
  readonly failure: ApiError | null
  /** The server's name for it, known with its first sign of life. */
  readonly requestId: string | null
  /** When it was sent, or last heard of. */
  readonly heardAt: number
  /** The same by the server's clock, where only its messages tell of the turn. */
  readonly storedAt?: string
  /** The stored messages that were there when it was asked. */
  readonly known: readonly string[]
  /** Those of other questions that have ended since. */
  readonly foreign?: readonly string[]
}

/** A turn that is known by its words alone. It may be waited for, but cannot be sent again. */
export const turnWithoutRequest = ({
  content,
  ...known
}: { content: string } & Pick<AskedTurn, 'key' | 'heardAt'> & Partial<AskedTurn>): AskedTurn => ({
  request: { model: '', content, webSearch: 'auto', tzOffset: 0 },
  creation: null,
  isLive: true,
  question: null,
  questionChange: {},
  stage: 'asked',
  conversationId: null,
  answerId: '',
  isWhole: false,
  failure: null,
  requestId: null,
  known: [],
  ...known,
})

/** The records as this page wrote them: the device keeps no pictures and documents, and may keep nothing. */
const onPage = new Map<string, { readonly turns: readonly AskedTurn[]; readonly isStored: boolean }>()
// Whose sign-in has run out comes back for them; who signs out leaves nothing on the device.
forgetWithUser(() => {
  for (const userId of onPage.keys()) if (!unfinishedStorage.get(ASKED_PREFIX + userId)) onPage.delete(userId)
})

/** Oldest first. */
export function readAsked(userId: string): readonly AskedTurn[] {
  const here = onPage.get(userId)
  if (here && !here.isStored) return here.turns
  const stored = unfinishedStorage.getJson(ASKED_PREFIX + userId)
  const kept = Array.isArray(stored) ? stored.filter(isAskedTurn) : []
  const turns = kept.map(turn => here?.turns.find(({ key }) => key === turn.key) ?? revived(turn))
  const earlier = takeEarlierNotes(userId).map(note => revived(turnWithoutRequest(note)))
  if (earlier.length > 0) return writeAsked(userId, [...earlier, ...turns])
  // Ids must stay what they are.
  if (turns.some(turn => !here?.turns.includes(turn))) onPage.set(userId, { turns, isStored: true })
  return turns
}

/**
 * A page that has just been left may still write here, also after its sign-in has run out: everyone changes what is
 * there, nobody keeps a copy.
 */
export function changeAsked(
  userId: string,
  change: (turns: readonly AskedTurn[]) => readonly AskedTurn[],
): void {
  const before = readAsked(userId)
  const after = change(before)
  if (after !== before) writeAsked(userId, after)
}

function writeAsked(userId: string, turns: readonly AskedTurn[]): readonly AskedTurn[] {
  const key = ASKED_PREFIX + userId
  // A device may take what it does not keep.
  const isStored =
    turns.length > 0
      ? unfinishedStorage.setJson(key, turns.map(withoutAttachments)) && unfinishedStorage.get(key) !== null
      : unfinishedStorage.remove(key)
  onPage.set(userId, { turns, isStored })
  return turns
}

export const keepAsked = (userId: string, turn: AskedTurn): void =>
  changeAsked(userId, turns => [...turns.filter(({ key }) => key !== turn.key), turn])

/** Nothing happens where the record is gone: its conversation may have been deleted meanwhile. */
export const noteAsked = (userId: string, key: string, news: Partial<AskedTurn>): void =>
  changeAsked(userId, turns => turns.map(turn => (turn.key === key ? { ...turn, ...news } : turn)))

export const moveAsked = (userId: string, from: string | null, to: string | null): void =>
  changeAsked(userId, turns =>
    turns.map(turn => (turn.conversationId === from ? { ...turn, conversationId: to } : turn)),
  )

/**
 * The composer has it. What was stopped goes out as another question: under its old key the server would say so again.
 * It gets a conversation of its own: what a lost attempt has made may be in use by then, or gone.
 */
export const returnAsked = (userId: string, key: string): void =>
  changeAsked(userId, turns =>
    turns.map(turn =>
      turn.key === key
        ? { ...turn, stage: 'returned', creation: null, isWhole: turn.isWhole && turn.stage !== 'stopped' }
        : turn,
    ),
  )

/** The end. What the server has stored of it belongs to no other question, not even one of the same words. */
export const forgetAsked = (
  userId: string,
  key: string,
  stored: readonly (string | undefined)[] = [],
): void =>
  changeAsked(userId, turns => {
    const ended = turns.find(turn => turn.key === key)
    if (!ended) return turns
    const ids = stored.filter(id => id !== undefined)
    return turns.flatMap(turn => {
      if (turn === ended) return []
      const isNear = ids.length > 0 && turn.conversationId === ended.conversationId
      return isNear ? { ...turn, foreign: [...(turn.foreign ?? []), ...ids] } : turn
    })
  })

/** The turn of an answer on the page, if it can be sent again as it was. */
export const turnOfAnswer = (userId: string, answerId: string): AskedTurn | undefined =>
  readAsked(userId).find(turn => turn.answerId === answerId && turn.isWhole)

/** Their conversation is left: from now on the stored questions themselves offer the retry. */
export function forgetFailed(userId: string): void {
  for (const turn of readAsked(userId)) {
    if (turn.stage === 'failed') forgetAsked(userId, turn.key, [storedQuestionOf(turn)])
  }
}

/** Whether the server may have got it all the same, so that it must not be sent again under another key. */
export const isInDoubt = ({ stage, failure }: Pick<AskedTurn, 'stage' | 'failure'>): boolean =>
  stage !== 'stopped' && stage !== 'failed' && (failure === null || !endsAttempts(failure))

const isAskedTurn = (value: unknown): value is AskedTurn => {
  if (typeof value !== 'object' || value === null) return false
  const { key, request, question, heardAt, known, foreign = [] } = value as Partial<AskedTurn>
  // What cannot be drawn would keep the chat from opening, each time.
  const { content, images = [], files = [] } = question ?? { content: '' }
  return (
    [key, request?.content, content].every(text => typeof text === 'string') &&
    typeof heardAt === 'number' &&
    [known, foreign, images, files].every(Array.isArray)
  )
}

function withoutAttachments(turn: AskedTurn): AskedTurn {
  const { images, files, ...request } = turn.request
  const isWhole = turn.isWhole && !images && !files
  return {
    ...turn,
    request,
    isWhole,
    creation: null,
    question: (turn.question && prepareItemsForCache([turn.question])[0]) ?? null,
    questionChange: isWhole ? turn.questionChange : {},
  }
}

/** Local ids begin anew with every page. */
function revived(turn: AskedTurn): AskedTurn {
  return {
    ...turn,
    question: turn.question && { ...turn.question, id: localItemId('u') },
    answerId: localItemId('a'),
    failure: turn.failure ? createApiError(turn.failure) : null,
  }
}
