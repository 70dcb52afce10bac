import { createStore, type StoreApi } from 'zustand'
import type { QichuanApi } from '../../core/api/QichuanApi'
import type { ChatItem, Conversation } from '../../core/api/types'
import { cutText } from '../../core/cutText'
import { type ApiError, toApiError } from '../../core/errors'
import type { ChatMode } from '../../core/storage/keys'
import type { RouteParams } from '../../shell/kit/routing/route'
import type { ChatState } from '../state/chatState'
import { type ChatFacts, createPresenter } from './chatFacts'

const PREVIEW_LENGTH = 200

export interface ChatClock {
  now(): number
  /** Answers the way to call it off. */
  after(ms: number, run: () => void): () => void
  /** Before the next paint. Answers the way to call it off. */
  onNextFrame(run: () => void): () => void
}

/** What the chat page needs of its surroundings. One controller serves one user in one mode. */
export interface ChatEnvironment {
  readonly api: QichuanApi
  readonly userId: string
  readonly mode: ChatMode
  readonly clock: ChatClock
  readonly toast: (text: string) => void
  /** How long a silent server may still be at work on an answer. */
  readonly answerPatienceMs: number
  readonly openPage: (path: string, params?: RouteParams) => void
  /** False once somebody else, or nobody, is signed in. */
  readonly isSignedIn: () => boolean
  /** Calls whenever the device is online again or the page becomes visible. Answers the way to unsubscribe. */
  readonly onReturn: (run: () => void) => () => void
}

type Change = Partial<ChatFacts>

/** The state of one chat page and the few ways to change it. Whoever awaits something asks here again afterwards. */
export interface ChatCore extends ChatEnvironment {
  readonly store: StoreApi<ChatState>
  facts(): ChatFacts
  /** One call is one commit: what belongs together is never shown apart. */
  change(next: Change | ((facts: ChatFacts) => Change)): void
  /** Called after every change, until the returned function is called. */
  onChange(run: (facts: ChatFacts) => void): () => void

  /** The user chose what to look at: late answers for what was shown before are void. */
  select(): () => boolean
  /** Answers the question whether nothing was chosen since this call. */
  watchSelection(): () => boolean
  hasSelected(): boolean

  /** Conversations that were deleted here: an attempt whose answer was lost may bring them up again. */
  readonly removedIds: Set<string>

  /** Shows why something failed. */
  report(thrown: unknown): ApiError
}

export function createChatCore(environment: ChatEnvironment, start: ChatFacts): ChatCore {
  const present = createPresenter()
  const store = createStore<ChatState>(() => present(start))
  const listeners = new Set<(facts: ChatFacts) => void>()
  let facts = start
  let selection = 0

  const watchSelection = () => {
    const seen = selection
    return () => selection === seen
  }

  return {
    ...environment,
    store,
    removedIds: new Set(),
    facts: () => facts,

    change(next) {
      facts = { ...facts, ...(typeof next === 'function' ? next(facts) : next) }
      store.setState(present(facts), true)
      for (const listener of [...listeners]) listener(facts)
    },

    onChange(run) {
      listeners.add(run)
      return () => listeners.delete(run)
    },

    select() {
      selection += 1
      return watchSelection()
    },
    watchSelection,
    hasSelected: () => selection > 0,

    report(thrown) {
      const error = toApiError(thrown)
      environment.toast(error.message)
      return error
    },
  }
}

type ItemChange = Partial<ChatItem>

export const withItem = (
  items: readonly ChatItem[],
  isWanted: (item: ChatItem) => boolean,
  change: ItemChange,
): readonly ChatItem[] => items.map(item => (isWanted(item) ? { ...item, ...change } : item))

/** A changed conversation, in the list and where it is open. */
export const withConversation = (
  { conversation, conversations }: ChatFacts,
  id: string,
  change: (conversation: Conversation) => Conversation,
): Pick<ChatFacts, 'conversation' | 'conversations'> => ({
  conversation: conversation?.id === id ? change(conversation) : conversation,
  conversations: conversations.map(other => (other.id === id ? change(other) : other)),
})

export const withoutConversation = (
  { conversations }: ChatFacts,
  id: string,
): Pick<ChatFacts, 'conversations'> => ({ conversations: conversations.filter(other => other.id !== id) })

/** The open conversation as its latest turn left it, ahead in the list; pinned ones stay above it. */
export function withLatestTurn(facts: ChatFacts, message: string, updatedAt: string): ChatFacts {
  const { conversation, conversations } = facts
  if (!conversation) return facts
  const lastMessagePreview = cutText(message, PREVIEW_LENGTH) || conversation.lastMessagePreview
  const latest = { ...conversation, lastMessagePreview, updatedAt }
  const place = latest.pinned ? 0 : conversations.findIndex(({ pinned }) => !pinned)
  const others = conversations.filter(({ id }) => id !== latest.id)
  return {
    ...facts,
    conversation: latest,
    conversations: others.toSpliced(place < 0 ? others.length : place, 0, latest),
  }
}

/** Runs once, at the first moment at which it is time; not before the change at hand is complete. */
export function runOnce(core: ChatCore, isTime: (facts: ChatFacts) => boolean, run: () => void) {
  let isDone = false
  return (): (() => void) => {
    let isOver = false
    const check = () => {
      if (isDone || isOver || !isTime(core.facts()) || !core.isSignedIn()) return
      isDone = true
      unsubscribe()
      run()
    }
    const unsubscribe = core.onChange(facts => {
      if (!isDone && isTime(facts)) queueMicrotask(check)
    })
    queueMicrotask(check)
    return () => {
      isOver = true
      unsubscribe()
    }
  }
}

/** For a text that the draft takes in once. */
export const nextNonce = (core: ChatCore): number => (core.facts().insertText?.nonce ?? 0) + 1
