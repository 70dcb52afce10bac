import type { ChatItem } from '../../core/api/types'
import { readConversationCache } from '../../core/storage/caches'
import { type AskedTurn, forgetAsked, readAsked } from '../rules/askedTurns'
import { readTalk } from '../rules/talk'
import type { HandedBack } from '../state/chatState'
import type { ChatCore } from './chatCore'
import type { ChatFacts } from './chatFacts'

interface Messages {
  readonly stored: readonly ChatItem[]
  /** What the page shows of the conversation so far. */
  readonly shown?: readonly ChatItem[]
  /** They are the device's copy, which proves nothing. */
  readonly isCopy?: boolean
}

export const askedIn = (userId: string, conversationId: string | null): readonly AskedTurn[] =>
  readAsked(userId).filter(turn => turn.conversationId === conversationId)

/**
 * The messages of a conversation, or of the new chat, as they go to the page: with the questions that only this device
 * knows. Those that cannot stay there go to the composer, and those that the server has are over.
 */
export function showTalk(
  core: ChatCore,
  conversationId: string | null,
  { stored, shown = [], isCopy = false }: Messages,
): Pick<ChatFacts, 'items' | 'phase' | 'awaited' | 'handedBack'> {
  const { userId, clock, answerPatienceMs } = core
  const turns = askedIn(userId, conversationId)
  // Whichever tab has asked the rest knows more of it than the copy.
  const isStored = ({ serverId, requestId }: ChatItem) =>
    serverId || (requestId && stored.some(other => other.serverId && other.requestId === requestId))
  const { items, judged, awaited } = readTalk(shown, isCopy ? stored.filter(isStored) : stored, turns, {
    now: clock.now(),
    patienceMs: answerPatienceMs,
    isCopy,
  })

  const handedBack: HandedBack[] = []
  for (const { turn, own, fate } of judged) {
    const { key, request } = turn
    const ids = own.map(({ id }) => id)
    // The composer has to let go of it first.
    const isHeld = turn.stage === 'returned' && ids.length > 0
    const ended = fate === 'over' && !isCopy ? ids : null
    if (fate === 'handedBack' || isHeld) handedBack.push({ key, request, isStored: isHeld, ended })
    else if (ended) forgetAsked(userId, key, ended)
  }
  const isWaiting = awaited.length > 0
  return {
    items: conversationId ? withSeen(items, core, conversationId) : items,
    phase: isWaiting ? 'connecting' : 'idle',
    awaited,
    handedBack,
  }
}

/** As far as the page that was left had seen an answer, the device's copy still has it. */
function withSeen(
  items: readonly ChatItem[],
  { userId }: ChatCore,
  conversationId: string,
): readonly ChatItem[] {
  const isUnseen = ({ serverId, requestId, content }: ChatItem) => !serverId && requestId && content === ''
  const copy = items.some(isUnseen) ? (readConversationCache(userId, conversationId)?.items ?? []) : []
  return items.map(item => {
    if (!isUnseen(item)) return item
    const seen = copy.find(({ role, requestId }) => role === 'assistant' && requestId === item.requestId)
    return seen
      ? { ...item, content: seen.content, ...(seen.reasoning && { reasoning: seen.reasoning }) }
      : item
  })
}
