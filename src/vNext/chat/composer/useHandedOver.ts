import { useEffect, useRef } from 'react'
import { useChat, useChatActions, useChatSnapshot } from '../state/chatState'
import { addReadyImages } from './attach'
import { useComposer } from './composerContext'

/** Takes in what other pages send to the composer: commands and scenes as text, pictures of the studio. */
export function useHandedOver(): void {
  const composer = useComposer()
  const chat = useChatSnapshot()
  const { injectConsumed } = useChatActions()
  const insertText = useChat(state => state.insertText)
  const images = useChat(state => state.injectAttachments)
  const lastNonce = useRef<number>(null)

  useEffect(() => {
    if (!insertText || insertText.nonce === lastNonce.current) return
    lastNonce.current = insertText.nonce
    composer.insertLine(insertText.text)
  }, [composer, insertText])

  useEffect(() => {
    // Asked anew: they may have been taken in already.
    if (!images || chat().injectAttachments !== images) return
    injectConsumed()
    if (images.length > 0) addReadyImages(composer, images)
  }, [composer, chat, images, injectConsumed])
}
