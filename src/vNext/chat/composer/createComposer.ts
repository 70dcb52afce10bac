import type { WebSearchMode } from '../state/chatState'
import { createComposerMemory } from './composerMemory'
import { type ComposerShelf, type ComposerTools, createComposerShelf } from './composerShelf'
import { appendLineToDraft } from './composerState'
import { createFailedQuestions, type FailedQuestions } from './failedQuestion'
import { createSending, type Sending } from './sending'

/** The composer outside React: what it holds for each conversation, and how a message leaves it. */
export interface Composer extends ComposerShelf, Sending, FailedQuestions {
  /** The text box, while it is on the page. */
  textBox: HTMLTextAreaElement | null
  focus(): void
  setDraft(text: string): void
  /** Adds a text on a line of its own and goes to the text box. */
  insertLine(text: string): void
  setWebSearch(mode: WebSearchMode): void
  /** An answer has told that the platform has no web search. */
  closeWebSearch(): void
}

export function createComposer(tools: ComposerTools, memory = createComposerMemory()): Composer {
  const shelf = createComposerShelf(tools, memory)
  const { getState: held, setState: set } = shelf.store

  function focus(): void {
    // After the text is in the box, so that the caret stands behind it.
    requestAnimationFrame(() => {
      const { textBox } = composer
      textBox?.focus()
      textBox?.setSelectionRange(textBox.value.length, textBox.value.length)
    })
  }

  const composer: Composer = {
    ...shelf,
    ...createSending(shelf),
    ...createFailedQuestions(shelf, focus),
    textBox: null,
    focus,
    setDraft: draft => set({ draft }),
    insertLine(text) {
      set({ draft: appendLineToDraft(held().draft, text) })
      focus()
    },
    setWebSearch: webSearch => set({ webSearch }),
    closeWebSearch: () => set({ searchClosed: true, webSearch: 'off' }),
  }
  return composer
}
