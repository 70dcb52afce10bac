import type { ChatItem } from '../../core/api/types'
import { toApiError } from '../../core/errors'
import { makeIdempotencyKey } from '../../core/idempotency'
import { isMissing } from '../../shell/kit/data/lostAnswer'
import { type AskedTurn, changeAsked, isInDoubt, keepAsked, readAsked } from '../rules/askedTurns'
import { toChatItems } from '../rules/chatItems'
import { askedElsewhere } from '../rules/talk'
import type { CancelQueue } from './cancelQueue'
import { type ChatCore, withLatestTurn, withoutConversation } from './chatCore'
import { type ChatFacts, isTiedUp } from './chatFacts'
import { MESSAGES_PER_PAGE } from './compaction'
import type { ConversationView } from './conversationView'
import { askedIn, showTalk } from './showTalk'
import { STOPPED_MS } from './storedIds'

const LOOK_EVERY_MS = 3000
/** For what failed here and may be answered all the same, while the user goes on. */
const GLANCE_EVERY_MS = 15_000

type Items = readonly ChatItem[]

const onlyStored = (items: Items): Items => items.filter(({ serverId }) => serverId)

/**
 * Looks for answers that do not come by the line on which they were asked for: the page was left, the line broke, or
 * another tab or device has asked. The server goes on alone, and only its messages tell of the end.
 */
export function createLateAnswers(core: ChatCore, view: ConversationView, cancelQueue: CancelQueue) {
  const { api, userId, clock, answerPatienceMs } = core

  /** A conversation that was deleted elsewhere leaves its questions to the new chat. */
  const bringHome = (conversationId: string) =>
    changeAsked(userId, turns =>
      turns.flatMap(turn => {
        if (turn.conversationId !== conversationId) return turn
        // The composer takes its draft along.
        if (turn.stage === 'returned') return []
        // Elsewhere it is another request. Under its old keys the server would refuse it, or name that conversation again.
        const key = makeIdempotencyKey('chat')
        return { ...turn, key, requestId: null, conversationId: null, creation: null, stage: 'unsent' }
      }),
    )

  async function storedItems(conversationId: string): Promise<Items> {
    const { items } = await api.conversations.messages(conversationId, { limit: MESSAGES_PER_PAGE })
    return toChatItems(items)
  }

  /** Without an answer nothing is clear, and the next look may have one. */
  async function look(shownOf = (items: Items) => items): Promise<void> {
    const { conversation, items } = core.facts()
    if (!conversation) return
    const isGone = (thrown: unknown) => toApiError(thrown).status === 404
    const stored = await storedItems(conversation.id).catch(thrown => (isGone(thrown) ? 'gone' : null))
    if (!stored || core.facts().items !== items || core.facts().opening || isTiedUp(core.facts())) return
    if (stored === 'gone') {
      bringHome(conversation.id)
      // Who only reads is left alone.
      if (core.facts().awaited.length === 0) return
      core.change(facts => withoutConversation(facts, conversation.id))
      return view.resetToNewChat()
    }
    const talk = showTalk(core, conversation.id, { stored, shown: shownOf(items) })
    const answer = talk.items.at(-1)
    // An older question may be answered after a newer one.
    const isLatest = answer?.role === 'assistant' && answer.status === 'completed' && !items.includes(answer)
    core.change(facts => {
      const next = { ...facts, ...talk }
      return isLatest ? withLatestTurn(next, answer.content.trim(), answer.createdAt) : next
    })
  }

  const mayBeAnswered = (turn: AskedTurn) => isInDoubt(turn) && clock.now() < turn.heardAt + answerPatienceMs

  /** How long until the next look; null where there is nothing to look for. */
  function pauseOf(facts: ChatFacts): number | null {
    const { conversation, opening, boot, awaited } = facts
    if (!conversation || opening || boot === 'loading' || isTiedUp(facts)) return null
    if (awaited.length > 0) return LOOK_EVERY_MS
    return askedIn(userId, conversation.id).some(mayBeAnswered) ? GLANCE_EVERY_MS : null
  }

  async function findLostConversations(): Promise<void> {
    const { conversations } = core.facts()
    // Nobody misses what was stopped, and its records may stay for long: each would cost a request with every new chat.
    const missed = readAsked(userId).filter(({ stage }) => stage !== 'stopped')
    const ids = new Set(missed.map(({ conversationId }) => conversationId))
    for (const id of ids) {
      if (id === null || conversations.some(other => other.id === id)) continue
      if (!(await isMissing(api.conversations.get(id)).catch(() => false))) continue
      bringHome(id)
      const { conversation, items } = core.facts()
      if (!conversation && items.length === 0) core.change(showTalk(core, null, { stored: [] }))
    }
  }

  return {
    /** Asks for the answer that the last question lacks, unless it has come since: then it is not paid again. */
    async unlessAnswered(question: ChatItem, ask: () => void): Promise<void> {
      const { phase, conversation, items } = core.facts()
      const isOpen = phase === 'idle' && items.at(-1)?.id === question.id
      const turn = isOpen && askedElsewhere(items, clock.now())
      if (!turn || !conversation) return ask()
      const awaited = [turn]
      core.change({ awaited, phase: 'connecting' })
      const stored = await storedItems(conversation.id).catch(() => null)
      if (core.facts().awaited !== awaited) return
      core.change({ awaited: [], phase: 'idle' })
      const isAnswered = stored && stored.at(-1)?.id !== question.serverId
      if (isAnswered) core.change(showTalk(core, conversation.id, { stored, shown: items }))
      else ask()
    },

    stop(): void {
      const { conversation, awaited } = core.facts()
      if (!conversation || awaited.length === 0) return
      for (const turn of awaited) {
        if (turn.requestId) cancelQueue.cancel(turn.requestId)
        keepAsked(userId, { ...turn, conversationId: conversation.id, stage: 'stopped' })
      }
      core.change(({ items }) => ({
        awaited: [],
        phase: 'idle',
        items: items.map(item => (item.status === 'streaming' ? { ...item, status: 'cancelled' } : item)),
      }))
      clock.after(STOPPED_MS, () => void look(onlyStored))
    },

    start(): () => void {
      let planned: number | null = null
      let callOff = () => {}
      const plan = () => {
        const pause = pauseOf(core.facts())
        if (pause === planned) return
        callOff()
        planned = pause
        if (pause === null) return
        callOff = clock.after(pause, () => {
          planned = null
          void look().then(plan)
        })
      }
      let seenChat = -1
      const stopWatching = core.onChange(({ boot, conversation, newChats }) => {
        plan()
        if (boot !== 'ready' || conversation || newChats === seenChat) return
        seenChat = newChats
        void findLostConversations()
      })
      plan()
      return () => {
        stopWatching()
        callOff()
      }
    },
  }
}
