import { ArrowUp, Feather } from 'lucide-react'
import type { ReactNode } from 'react'
import { useI18n } from '../../core/i18n/LanguageProvider'
import { IconButton, Spinner } from '../../shell/kit/ui'
import { isChatClosed } from '../rules/conversationRules'
import { useChatPage, useChatPageState } from '../state/chatPage'
import { useChat } from '../state/chatState'
import { AttachmentButton } from './AttachmentButton'
import { ComposerInput } from './ComposerInput'
import { useComposer, useComposerState } from './composerContext'
import { isReadyToSend } from './sending'
import type { HoldToTalk } from './voice/holdToTalk'
import { MicButton } from './voice/MicButton'

export function ComposerBar({ voice, dice }: { voice: HoldToTalk; dice: ReactNode }) {
  const { t } = useI18n()
  const page = useChatPage()
  const isChat = useChatPageState(state => state.stage === 'chat')
  const isClosed = useChat(isChatClosed)
  const isSending = useComposerState(state => state.handingOver)
  return (
    <div className="qc-composer-bar">
      {isChat ? (
        <AttachmentButton disabled={isClosed || isSending} />
      ) : (
        <IconButton label={t('更换模型')} disabled={isClosed} onClick={() => page.open('models')}>
          <Feather size={20} className="qc-icon" />
        </IconButton>
      )}
      <ComposerInput disabled={isClosed} />
      {dice}
      <MicButton voice={voice} disabled={isClosed || isSending} />
      <SendButton disabled={isClosed} />
    </div>
  )
}

function SendButton({ disabled }: { disabled: boolean }) {
  const { t } = useI18n()
  const composer = useComposer()
  const isIdle = useChat(state => state.phase === 'idle')
  const isReady = useComposerState(state => isReadyToSend(state.draft, state))
  const isSending = useComposerState(state => state.handingOver)
  return (
    <IconButton
      label={t('发送')}
      className="qc-send"
      disabled={disabled || !isIdle || !isReady}
      aria-busy={isSending || undefined}
      onClick={() => void composer.submit(composer.store.getState().draft)}
    >
      {isSending ? <Spinner size={18} /> : <ArrowUp size={20} className="qc-icon" />}
    </IconButton>
  )
}
