import { peekChatHandoff } from '../../core/flags/handoffs'
import { readBootCache, readChatSelection, readConversationCache } from '../../core/storage/caches'
import { forgetAsked, forgetFailed, noteAsked, returnAsked } from '../rules/askedTurns'
import { readAutoCompactPref, readModelGroupPref } from '../rules/conversationRules'
import type { ChatController } from '../state/chatState'
import { createBoot } from './boot'
import { createCacheWriter } from './cacheWriter'
import { createCancelQueue } from './cancelQueue'
import { createCatchUp } from './catchUp'
import { type ChatClock, type ChatEnvironment, createChatCore } from './chatCore'
import { firstFacts } from './chatFacts'
import { createCompaction } from './compaction'
import { createConversationActions } from './conversationActions'
import { chooseConversation, NO_CHOICE, type SavedChoice } from './conversationChoice'
import { createConversationMemory } from './conversationMemory'
import { createConversationView } from './conversationView'
import { createHandoffs } from './handoffs'
import { createLateAnswers } from './lateAnswers'
import { createMessageActions } from './messageActions'
import { createPresets } from './presets'
import { createSearchHits } from './searchHits'
import { showTalk } from './showTalk'
import { createSuggestions } from './suggestions'
import { createTurns } from './turn'
import { createWelcomeTour } from './welcomeTour'

export interface RunningChat extends ChatController {
  /** Loads, follows and writes until the returned function is called; may be started again. */
  start(): () => void
}

/** The chat page without the page: one user's conversations in one mode. */
export function createChatController(environment: ChatEnvironment): RunningChat {
  const { userId, mode } = environment
  const { clock, callOffAll } = ownClock(environment.clock)
  const cache = readBootCache(userId)
  const selection = readChatSelection(userId, mode)
  const saved: SavedChoice = selection
    ? { ...selection, isExplicit: true }
    : cache
      ? { conversationId: cache.conversationId, isExplicit: false }
      : NO_CHOICE

  const handoff = peekChatHandoff(userId)

  const core = createChatCore(
    { ...environment, clock },
    firstFacts({
      mode,
      cache,
      // Nobody must write into what was open last while something else is about to open.
      conversation: handoff
        ? handoff.conversation
        : chooseConversation(cache?.conversations ?? [], mode, saved),
      copyOf: id => readConversationCache(userId, id)?.items,
      chosenGroupId: readModelGroupPref(userId),
      autoCompact: readAutoCompactPref(userId),
    }),
  )
  forgetFailed(userId)
  const { conversation, items } = core.facts()
  const talk = showTalk(core, conversation?.id ?? null, { stored: items, isCopy: conversation !== null })
  const isBlank = conversation && talk.items.length === 0
  core.change({ ...talk, ...(isBlank && { opening: { hasCopy: false } }) })
  const view = createConversationView(core)
  const boot = createBoot(core, saved)
  const cancelQueue = createCancelQueue(core)
  const compaction = createCompaction(core)
  const memory = createConversationMemory(core)
  const { leave, ...turns } = createTurns(core, compaction, cancelQueue, memory)
  const lateAnswers = createLateAnswers(core, view, cancelQueue)
  const stop = () => {
    turns.stop()
    lateAnswers.stop()
  }
  const presets = createPresets(core, view)
  const suggestions = createSuggestions(core)
  const tour = createWelcomeTour(core, view)
  const startHandoffs = createHandoffs(core, view)
  const startCatchingUp = createCatchUp(core)
  const startCacheWriter = createCacheWriter(core)
  const { run: _run, ...compactionActions } = compaction
  const {
    open,
    resetToNewChat: _reset,
    loadConversations: _load,
    refreshConversations: _refresh,
    ...viewActions
  } = view

  return {
    store: core.store,
    actions: {
      ...turns,
      stop,
      regenerate: item => void lateAnswers.unlessAnswered(item, () => turns.regenerate(item)),
      ...compactionActions,
      ...viewActions,
      ...presets.actions,
      ...suggestions.actions,
      ...tour.actions,
      ...createConversationActions(core, view, stop),
      ...createMessageActions(core),
      ...createSearchHits(core, view),
      memoryDraft: memory.memoryDraft,
      switchConversation: conversation => void open(conversation),
      reload() {
        const { conversation, boot: start } = core.facts()
        if (!conversation || start === 'failed') void boot.run()
        if (conversation) void open(conversation)
      },
      sendWaitingChanged: sendWaiting => core.change({ sendWaiting }),
      injectConsumed: () => core.change({ injectAttachments: null }),
      handedBackTaken() {
        const { handedBack } = core.facts()
        core.change({ handedBack: [] })
        for (const { key, isStored, ended } of handedBack) {
          if (ended) forgetAsked(userId, key, ended)
          else if (isStored) noteAsked(userId, key, { stage: 'asked' })
          else returnAsked(userId, key)
        }
      },
    },

    start() {
      const stops = [
        startCacheWriter(),
        cancelQueue.start(),
        presets.start(),
        suggestions.start(),
        tour.start(),
        startCatchingUp(),
        lateAnswers.start(),
      ]
      const { conversation } = core.facts()
      void boot.run()
      // Chosen after the start has begun, and so over what it would open: its list may not reach back as far.
      if (conversation && core.hasSelected()) void open(conversation)
      stops.push(startHandoffs())
      return () => {
        for (const stop of stops) stop()
        boot.drop()
        leave()
        callOffAll()
      }
    },
  }
}

/** The clock with a list of what still waits on it, so that nothing outlives the page. */
function ownClock(source: ChatClock): { clock: ChatClock; callOffAll: () => void } {
  const waiting = new Set<() => void>()
  const keep = (schedule: (run: () => void) => () => void, run: () => void) => {
    const callOff = schedule(() => {
      waiting.delete(forget)
      run()
    })
    const forget = () => {
      waiting.delete(forget)
      callOff()
    }
    waiting.add(forget)
    return forget
  }
  return {
    clock: {
      now: source.now,
      after: (ms, run) => keep(next => source.after(ms, next), run),
      onNextFrame: run => keep(source.onNextFrame, run),
    },
    callOffAll: () => {
      for (const callOff of [...waiting]) callOff()
    },
  }
}
