import { useEffect } from 'react'
import { isBusy, onBusyChange } from '../../core/flags/busy'
import { useChat } from '../state/chatState'
import { useComposerState } from './composerContext'
import type { Composer } from './createComposer'

/** Beside a keyboard one just types: the cursor waits in the text box of each chat that opens, and after a send. */
export function useReadyCursor(composer: Composer, disabled: boolean): void {
  const visit = useChat(state => state.visit)
  const isLinkOpen = useComposerState(state => state.linkOpen)
  const isSending = useComposerState(state => state.handingOver)

  // biome-ignore lint/correctness/useExhaustiveDependencies: each visit asks again
  useEffect(
    () => (disabled || isLinkOpen ? undefined : offerCursor(composer)),
    [composer, disabled, isLinkOpen, visit],
  )

  // Not once more when the answer is there: that would undo what the reader has selected in it.
  useEffect(() => (isSending ? offerCursor(composer) : undefined), [composer, isSending])
}

/** Waits until no surface lies over the page; answers the way to call it off. */
function offerCursor(composer: Composer): (() => void) | undefined {
  // Elsewhere the focus would bring up the on-screen keyboard.
  if (!window.matchMedia?.('(hover: hover) and (pointer: fine)').matches) return
  const offer = () => {
    if (isBusy()) return
    stop()
    // Fields and what the Tab key has reached keep the focus; what was clicked gives it up.
    if (!document.activeElement?.matches(':focus-visible')) composer.textBox?.focus({ preventScroll: true })
  }
  const stop = onBusyChange(offer)
  offer()
  return stop
}
