import { useContext, useEffect, useState } from 'react'
import { findActiveModel } from '../rules/activeModel'
import { computeContextStats } from '../rules/contextStats'
import { estimatePromptTokens, estimateTokens } from '../rules/tokenEstimate'
import { ChatContext, type ChatState } from '../state/chatState'
import { useComposer } from './composerContext'
import { type ComposerSnapshot, imageCount } from './composerState'

const REFRESH_MS = 250

export interface ContextEstimate {
  /** What the next question would send, its own text and attachments included. */
  readonly tokens: number
  /** The model's limit; 0 without a model. */
  readonly window: number
}

const docTokens = new WeakMap<object, number>()

function tokensOfDoc(doc: ComposerSnapshot['docs'][number]): number {
  const known = docTokens.get(doc)
  if (known !== undefined) return known
  const tokens = estimateTokens(doc.text)
  docTokens.set(doc, tokens)
  return tokens
}

/** The part that the composer itself adds to the context. */
export function composerTokens(held: ComposerSnapshot): number {
  const keptChars = held.retryDraft?.files.reduce((sum, { item }) => sum + item.chars, 0) ?? 0
  return (
    estimatePromptTokens(held.draft, imageCount(held)) +
    held.docs.reduce((sum, doc) => sum + tokensOfDoc(doc), 0) +
    Math.ceil(keptChars / 2)
  )
}

function estimateContext(chat: ChatState, held: ComposerSnapshot): ContextEstimate {
  const { items, conversation, settings } = chat
  const stats = computeContextStats(items, conversation, settings.contextLimit, settings.systemPrompt)
  return {
    tokens: stats.tokens + stats.personaTokens + composerTokens(held),
    window: findActiveModel(chat)?.contextWindow ?? 0,
  }
}

/** Follows the conversation and the draft a few times a second, never key by key or piece by piece. */
export function useContextEstimate(): ContextEstimate {
  const chat = useContext(ChatContext)?.store
  const { store } = useComposer()
  const [estimate, setEstimate] = useState<ContextEstimate>({ tokens: 0, window: 0 })

  useEffect(() => {
    if (!chat) return
    let timer: ReturnType<typeof setTimeout> | undefined
    const refresh = () => {
      timer = undefined
      const next = estimateContext(chat.getState(), store.getState())
      setEstimate(last => (last.tokens === next.tokens && last.window === next.window ? last : next))
    }
    const refreshSoon = () => {
      timer ??= setTimeout(refresh, REFRESH_MS)
    }
    refresh()
    const stops = [chat.subscribe(refreshSoon), store.subscribe(refreshSoon)]
    return () => {
      for (const stop of stops) stop()
      clearTimeout(timer)
    }
  }, [chat, store])

  return estimate
}
