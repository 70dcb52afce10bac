import type { ChatItem } from '../../core/api/types'
import { toApiError } from '../../core/errors'
import { readConversationCache } from '../../core/storage/caches'
import {
  type AskedTurn,
  askedElsewhere,
  forgetAsked,
  itemsOfTurn,
  keepAsked,
  lastSignOf,
  missingItems,
  readAsked,
  stateOfTurn,
  type TurnState,
} from '../rules/askedTurns'
import { toChatItems } from '../rules/chatItems'
import { dropUnsent } from '../rules/unsentQuestions'
import type { CancelQueue } from './cancelQueue'
import { type ChatCore, withLatestTurn } from './chatCore'
import { MESSAGES_PER_PAGE } from './compaction'
import { STOPPED_MS } from './storedIds'
import { placeTurn } from './turnItems'

const LOOK_EVERY_MS = 3000

type Items = readonly ChatItem[]

/** Nobody waits any more for an answer that the server never ended. */
const withoutWaiting = (item: ChatItem): ChatItem =>
  item.status === 'streaming' ? { ...item, status: 'cancelled' } : item

/**
 * Shows the answer to a question whose page was left while it was written, or that another tab or device has
 * asked: the server goes on alone, and only its messages tell of the end. When it is clear that it has nothing,
 * the composer takes the question back.
 */
export function createLeftTurn(core: ChatCore, cancelQueue: CancelQueue) {
  const { api, userId, clock, answerPatienceMs } = core
  /** The newest look; what an older one finds is void. */
  let latest: object | null = null
  let dropNext = () => {}

  const isOver = (turn: AskedTurn) => clock.now() >= lastSignOf(turn) + answerPatienceMs

  function follow(turn: AskedTurn): void {
    dropNext()
    const { items } = core.facts()
    // The rest is what the page that was left had seen.
    const stored = items.filter(({ serverId }) => serverId)
    if (isOver(turn) || stateOfTurn(stored, turn) === 'ended') core.change({ followed: turn })
    else {
      const left = [...items, ...(readConversationCache(userId, turn.conversationId)?.items ?? [])]
      const seen = left.find(({ role, requestId }) => role === 'assistant' && requestId === turn.requestId)
      const missing = missingItems(stored, turn, seen)
      core.change({
        followed: turn,
        phase: 'connecting',
        items: placeTurn(stored, missing, turn.placeAfter),
      })
    }
    void look(turn)
  }

  async function look(turn: AskedTurn, isStopped = false): Promise<void> {
    const own = {}
    latest = own
    const isLast = isStopped || isOver(turn)
    const stored = await storedItems(turn.conversationId)
    if (latest !== own || core.facts().followed !== turn) return
    // Without an answer nothing is clear.
    const state = stored && stateOfTurn(stored, turn)
    if (stored && state && (isLast || state === 'ended')) return end(turn, stored, state)
    if (stored) showProgress(turn, stored)
    dropNext = clock.after(LOOK_EVERY_MS, () => void look(turn, isStopped))
  }

  async function storedItems(conversationId: string): Promise<Items | null> {
    try {
      const { items } = await api.conversations.messages(conversationId, { limit: MESSAGES_PER_PAGE })
      return toChatItems(items).map(item => (item.isUnderway ? { ...item, status: 'streaming' } : item))
    } catch (thrown) {
      return toApiError(thrown).status === 404 ? [] : null
    }
  }

  /** Some servers store an answer while they write it. */
  function showProgress(turn: AskedTurn, stored: Items): void {
    const answer = itemsOfTurn(stored, turn).find(({ status }) => status === 'streaming')
    core.change(({ items, phase }) => ({
      phase: phase === 'idle' ? 'connecting' : phase,
      items: answer
        ? items.map(item =>
            item.id === answer.id || item.status === 'streaming' ? { ...answer, id: item.id } : item,
          )
        : items,
    }))
  }

  function end(turn: AskedTurn, stored: Items, state: TurnState): void {
    const isUnknown = state === 'unknown'
    // Remembered as over, a question without an answer is not waited for again.
    if (state === 'stored') keepAsked(userId, { ...turn, heardAt: 0 })
    else forgetAsked(userId, turn)
    if (!isUnknown) dropUnsent(userId, turn.text)
    core.change(facts => {
      const first = facts.items.findIndex(({ id }) => id === stored[0]?.id)
      const items = [...facts.items.slice(0, Math.max(0, first)), ...stored].map(withoutWaiting)
      const ended = { ...facts, items, followed: null, phase: 'idle' as const }
      const answer = itemsOfTurn(stored, turn).findLast(({ role }) => role === 'assistant')
      // An older question may be answered after a newer one.
      if (answer && answer === stored.at(-1)) {
        return withLatestTurn(ended, answer.content.trim(), answer.createdAt)
      }
      // Another visit: the composer looks for questions that the server does not have.
      return isUnknown ? { ...ended, visit: facts.visit + 1 } : ended
    })
    // Who goes on asking when the line breaks may have left several.
    const next = turnToFollow(turn.conversationId)
    if (next) follow(next)
  }

  /** What another tab or device asked for moments ago is waited for, too. */
  function turnToFollow(conversationId: string): AskedTurn | null {
    const { items } = core.facts()
    const own = readAsked(userId, conversationId)
    const last = askedElsewhere(conversationId, items, clock.now())
    const isOwn = own.some(({ requestId, text }) => requestId === last?.requestId || text === last?.text)
    const stored = items.filter(({ serverId }) => serverId)
    const isSettled = (turn: AskedTurn) => isOver(turn) && stateOfTurn(stored, turn) !== 'unknown'
    // The server has them. Not followed any more, they would stay among the unsent ones.
    for (const turn of own.filter(isSettled)) {
      dropUnsent(userId, turn.text)
      if (stateOfTurn(stored, turn) === 'ended') forgetAsked(userId, turn)
    }
    return [...own, isOwn ? null : last].find(turn => turn !== null && !isSettled(turn)) ?? null
  }

  return {
    /** Asks for the answer that the last question lacks, unless it has come since: then it is not paid again. */
    async unlessAnswered(question: ChatItem, ask: () => void): Promise<void> {
      const { phase, conversation, items } = core.facts()
      const isLast = phase === 'idle' && items.at(-1)?.id === question.id
      const turn = isLast && conversation && askedElsewhere(conversation.id, items, clock.now())
      if (!turn) return ask()
      core.change({ followed: turn, phase: 'connecting' })
      const stored = await storedItems(turn.conversationId)
      if (core.facts().followed !== turn) return
      if (stored && stateOfTurn(stored, turn) === 'ended') return end(turn, stored, 'ended')
      core.change({ followed: null, phase: 'idle' })
      ask()
    },

    stop(): void {
      const { followed, phase } = core.facts()
      if (!followed || phase === 'idle') return
      if (followed.requestId) cancelQueue.cancel(followed.requestId)
      dropNext()
      latest = null
      const stopped = { ...followed, heardAt: 0 }
      keepAsked(userId, stopped)
      core.change(({ items }) => ({
        followed: stopped,
        phase: 'idle',
        items: items.map(withoutWaiting),
      }))
      dropNext = clock.after(STOPPED_MS, () => void look(stopped, true))
    },

    start(): () => void {
      let isHere = true
      let seenVisit: number | null = null
      const check = () => {
        const { visit, opening, conversation, phase } = core.facts()
        if (!isHere || visit === seenVisit || opening) return
        seenVisit = visit
        const turn = conversation && phase === 'idle' && turnToFollow(conversation.id)
        if (turn) follow(turn)
      }
      // Not before the change at hand is complete.
      const stopWatching = core.onChange(() => queueMicrotask(check))
      check()
      return () => {
        isHere = false
        stopWatching()
        dropNext()
        latest = null
      }
    },
  }
}
