import type { ChatItem } from '../../core/api/types'
import { makeIdempotencyKey } from '../../core/idempotency'
import { unfinishedStorage } from '../../core/storage/safe'
import type { Stage } from './askedTurns'

// Earlier versions kept two lists: questions that had left the composer, and turns that may still be answered. A page
// that is renewed by an update finds them. They lack the request, so that the composer takes back what was not sent.

const UNSENT_PREFIX = 'qc.vnext.chat.unsent.'
const ASKED_PREFIX = 'qc.vnext.chat.asked.'

interface EarlierNote {
  readonly text: string
  readonly conversationId: string | null
  readonly requestId?: string | null
  /** 0 where nobody waits any more. */
  readonly heardAt?: number
  readonly question?: ChatItem | null
  readonly known?: readonly string[]
}

function take(key: string): readonly EarlierNote[] {
  const stored = unfinishedStorage.getJson(key)
  if (stored === undefined) return []
  unfinishedStorage.remove(key)
  const isNote = (value: unknown) =>
    typeof value === 'object' && value !== null && 'text' in value && typeof value.text === 'string'
  return Array.isArray(stored) ? stored.filter(isNote) : []
}

/** Read once: they are gone afterwards. */
export function takeEarlierNotes(userId: string) {
  const asked = take(ASKED_PREFIX + userId).filter(({ heardAt }) => heardAt !== 0)
  const isAsked = ({ text, conversationId }: EarlierNote) =>
    asked.some(other => other.text.trim() === text.trim() && other.conversationId === conversationId)
  const unsent = take(UNSENT_PREFIX + userId).filter(note => !isAsked(note))
  return [...asked.map(note => turnOf(note, 'asked')), ...unsent.map(note => turnOf(note, 'unsent'))]
}

function turnOf({ text, heardAt = Date.now(), ...note }: EarlierNote, stage: Stage) {
  // When a question left the composer was not noted: the server may have it from any time.
  const createdAt = new Date(0).toISOString()
  const question: ChatItem = { id: '', role: 'user', content: text, status: 'completed', createdAt }
  return { question, ...note, content: text, key: makeIdempotencyKey('chat'), heardAt, stage }
}
