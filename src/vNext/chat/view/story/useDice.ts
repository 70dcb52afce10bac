import { useI18n } from '../../../core/i18n/LanguageProvider'
import { useComposer } from '../../composer/composerContext'
import { isChatClosed } from '../../rules/conversationRules'
import { useChatPage } from '../../state/chatPage'
import { useChatSnapshot } from '../../state/chatState'

const FACE_MS = 1400

let faceTimer: ReturnType<typeof setTimeout> | undefined

/** Rolls the dice and sends what they show. */
export function useDice(): () => void {
  const { t } = useI18n()
  const page = useChatPage()
  const composer = useComposer()
  const chat = useChatSnapshot()
  return () => {
    const state = chat()
    const isBusy = state.phase !== 'idle' || state.compacting || isChatClosed(state)
    if (isBusy || composer.store.getState().handingOver) return
    const n = 1 + Math.floor(Math.random() * 6)
    page.set({ diceFace: n })
    clearTimeout(faceTimer)
    faceTimer = setTimeout(() => page.set({ diceFace: null }), FACE_MS)
    void composer.submit(t('掷骰：{n} / 6，由天意定', { n }))
  }
}
