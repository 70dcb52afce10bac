import { type ReactNode, useContext, useLayoutEffect, useState } from 'react'
import { useApi, useSession } from '../../core/contexts'
import { useToast } from '../../shell/kit/ui'
import { ChatContext } from '../state/chatState'
import { createChatBackground } from './chatBackground'
import { ComposerContext, type ComposerContextValue } from './composerContext'
import { composerMemoryOf } from './composerMemory'
import { createComposer } from './createComposer'

/**
 * The composers of all conversations, as the user left them. It wraps the whole page:
 * suggestion chips, story options and message actions write and send through `useComposer()`.
 */
export function ComposerProvider({ children }: { children: ReactNode }) {
  const chat = useContext(ChatContext)
  if (!chat) throw new Error('The composer lives inside a ChatContext')
  const api = useApi()
  const toast = useToast()
  const userId = useSession().user?.id ?? null
  const [value] = useState<ComposerContextValue>(() => {
    const composer = createComposer({ api, chat, toast }, composerMemoryOf(userId))
    return { composer, background: createChatBackground(composer) }
  })

  // Before the first paint, so that a stored draft is there at once.
  useLayoutEffect(() => {
    const closeComposer = value.composer.open(userId)
    const closeBackground = value.background.open(userId)
    return () => {
      closeBackground()
      closeComposer()
    }
  }, [value, userId])

  return <ComposerContext value={value}>{children}</ComposerContext>
}
