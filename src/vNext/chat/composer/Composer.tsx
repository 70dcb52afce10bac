import { type ReactNode, useCallback } from 'react'
import { useI18n } from '../../core/i18n/LanguageProvider'
import { Banner } from '../../shell/kit/ui'
import { useChatPage, useChatPageState } from '../state/chatPage'
import { useChat } from '../state/chatState'
import { AttachmentHints } from './AttachmentHints'
import { AttachmentStrips } from './AttachmentStrips'
import './composer.css'
import { ComposerBar } from './ComposerBar'
import { LinkRow } from './LinkRow'
import { ReplaceDraftDialog } from './ReplaceDraftDialog'
import { RetryNote } from './RetryNote'
import { ToolPills } from './ToolPills'
import { useHandedOver } from './useHandedOver'
import { useHoldToTalk, VoiceHint } from './voice/VoiceHint'

export interface ComposerProps {
  /** Floats over the end of the messages: the button that stops an answer. */
  readonly above?: ReactNode
  /** Role-play: the dice in the input bar. */
  readonly dice?: ReactNode
}

/** The foot of the chat page. Everything that it holds is in the ComposerProvider around the page. */
export function Composer({ above, dice }: ComposerProps) {
  const { t } = useI18n()
  const page = useChatPage()
  const topRef = useCallback((composerTop: HTMLElement | null) => page.set({ composerTop }), [page])
  const isChat = useChatPageState(page => page.stage === 'chat')
  const isFrozen = useChat(({ conversation }) => Boolean(conversation?.roleplayFrozenAt))
  const voice = useHoldToTalk()
  useHandedOver()
  return (
    <footer className="qc-composer">
      <div className="qc-composer-in">
        {above && <div className="qc-composer-above">{above}</div>}
        {isFrozen && (
          <Banner tone="danger">
            {t('该会话因多次触碰内容边界已被暂停。你可以开启新的对话；若有异议请联系客服。')}
          </Banner>
        )}
        <div ref={topRef} />
        <div className="qc-composer-card">
          <RetryNote />
          <AttachmentStrips />
          <AttachmentHints />
          <LinkRow />
          <VoiceHint voice={voice} />
          <ComposerBar voice={voice} dice={dice} />
          {isChat && <ToolPills />}
        </div>
        <HintLine />
      </div>
      <ReplaceDraftDialog />
    </footer>
  )
}

function HintLine() {
  const { t } = useI18n()
  const page = useChatPage()
  const isModelBlocked = useChatPageState(state => state.isModelBlocked)
  const isChat = useChatPageState(state => state.stage === 'chat')
  if (isModelBlocked) {
    return (
      <button type="button" className="qc-composer-hint" onClick={() => page.open('models')}>
        {t('你选的模型已不在酒馆可用名单里，点这里换一个再继续')}
      </button>
    )
  }
  return (
    <p className="qc-composer-hint">
      {t(isChat ? '内容由 AI 生成，请注意甄别' : '对话由 AI 生成 · 纯属虚构')}
    </p>
  )
}
