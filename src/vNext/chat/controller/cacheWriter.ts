import { saveConversationCache, writeBootCache, writeChatSelection } from '../../core/storage/caches'
import type { ChatCore } from './chatCore'
import type { ChatFacts } from './chatFacts'

const WRITE_DELAY_MS = 600

const isSameContent = (a: ChatFacts, b: ChatFacts) =>
  a.items === b.items &&
  a.conversations === b.conversations &&
  a.conversation === b.conversation &&
  a.models === b.models &&
  a.modelGroups === b.modelGroups

/** Keeps the device's copy of the page, from which the next visit opens at once. */
export function createCacheWriter(core: ChatCore): () => () => void {
  const { userId, mode, clock } = core

  function write() {
    if (!core.isSignedIn()) return
    const { models, modelGroups, defaultModelId, conversations, conversation, items } = core.facts()
    const { boot, opening, messagesError } = core.facts()
    const isLoaded = boot === 'ready' && !opening && !messagesError
    const conversationId = conversation?.id ?? null
    writeBootCache(userId, {
      models,
      groups: modelGroups,
      defaultModelId,
      conversations,
      conversationId,
      items,
    })
    // Messages that have not come yet are no reason to drop the copy of the last visit.
    if (conversationId && (items.length > 0 || isLoaded)) saveConversationCache(userId, conversationId, items)
  }

  return () => {
    let seen = core.facts()
    let savedSelection: string | null | undefined
    let dropWrite: (() => void) | null = null

    const unsubscribe = core.onChange(facts => {
      const id = facts.conversation?.id ?? null
      const isChosen = core.hasSelected() || facts.boot === 'ready'
      if (isChosen && id !== savedSelection && core.isSignedIn()) {
        savedSelection = id
        writeChatSelection(userId, mode, id)
      }
      if (isSameContent(facts, seen)) return
      seen = facts
      dropWrite?.()
      dropWrite = clock.after(WRITE_DELAY_MS, () => {
        dropWrite = null
        write()
      })
    })

    return () => {
      unsubscribe()
      if (!dropWrite) return
      dropWrite()
      write()
    }
  }
}
