import { createContext, useContext } from 'react'
import { useStore } from 'zustand'
import type { ChatBackground } from './chatBackground'
import type { ComposerState } from './composerMemory'
import type { Composer } from './createComposer'

export interface ComposerContextValue {
  readonly composer: Composer
  readonly background: ChatBackground
}

export const ComposerContext = createContext<ComposerContextValue | null>(null)

function useComposerContext(): ComposerContextValue {
  const value = useContext(ComposerContext)
  if (!value) throw new Error('The composer lives inside a ComposerProvider')
  return value
}

/** The composer's actions; the object never changes. */
export const useComposer = (): Composer => useComposerContext().composer

/** One value of what the composer holds; pick primitives or stable lists, so that typing renders nothing else. */
export function useComposerState<T>(select: (state: ComposerState) => T): T {
  return useStore(useComposer().store, select)
}

/** The picture behind the messages, with the actions of the settings sheet. */
export function useChatBackground(): {
  readonly url: string | null
  readonly pick: (file: File) => Promise<void>
  readonly remove: () => void
} {
  const { store, pick, remove } = useComposerContext().background
  return { url: useStore(store, state => state.url), pick, remove }
}
