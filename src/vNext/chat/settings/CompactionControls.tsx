/*
 * Offers automatic compaction as a switch and manual compaction as a button with a confirmation.
 * The manual path goes from resting to asking to running; it returns to resting, or to asking
 * after an error. The outcome of `compact` also decides whether the surrounding sheet closes.
 */
import { useState } from 'react'
import { useI18n } from '../../core/i18n/LanguageProvider'
import { BusyButton, Button, Switch, TermHint } from '../../shell/kit/ui'
import { useChat, useChatActions } from '../state/chatState'

interface CompactionControlsProps {
  readonly messageCount: number
  readonly onClose: () => void
}

/** Folds the older messages into a summary: by itself when it gets tight, or now. */
export function CompactionControls({ messageCount, onClose }: CompactionControlsProps) {
  const { t } = useI18n()
  const autoCompact = useChat(state => state.autoCompact)
  const hasConversation = useChat(state => state.conversation !== null)
  const isAnswering = useChat(state => state.phase !== 'idle')
  const { toggleAutoCompact, compact } = useChatActions()
  // One state for the whole path, so that the question and the running request cannot contradict
  // each other. Asking and running share a block, in which running disables cancelling and marks
  // the confirm button busy.
  const [step, setStep] = useState<'resting' | 'asking' | 'running'>('resting')
  // Two messages in an idle conversation are enough; one message, or an answer under way, disables
  // the button.
  const canCompact = hasConversation && messageCount >= 2 && !isAnswering

  const run = async () => {
    // A compaction costs money, so a click while one is shown as running starts no other.
    if (step === 'running') return
    setStep('running')
    const outcome = await compact()
    // After an error the question stays, so that one click tries again.
    setStep(outcome === 'error' ? 'asking' : 'resting')
    // The page says that the balance does not suffice; the sheet would cover it.
    if (outcome === 'insufficient') onClose()
  }

  return (
    <>
      <div className="qc-ctx-block">
        <div className="qc-ctx-row">
          <b>{t('自动压缩')}</b>
          <TermHint
            text={t(
              '聊天记录快装不下时，自动把较早的消息浓缩成一段摘要，腾出空间继续聊。压缩本身也调用一次 AI，会产生少量费用。',
            )}
          />
          <span>
            <Switch label={t('自动压缩')} checked={autoCompact} onChange={toggleAutoCompact} />
          </span>
        </div>
        <small>{t('估算超过上限八成时，发送前自动压缩较早消息（按用量计费）')}</small>
      </div>
      {step === 'resting' ? (
        <div className="qc-ctx-compact">
          <Button block disabled={!canCompact} onClick={() => setStep('asking')}>
            {t('压缩上下文')}
          </Button>
          {!canCompact && <small>{t(isAnswering ? '回答中暂不可压缩' : '消息不足 2 条，暂无需压缩')}</small>}
        </div>
      ) : (
        <div className="qc-ctx-compact is-asking" role="alert">
          <p>{t('压缩会把较早的消息归纳为摘要，并按用量计费。确认继续？')}</p>
          <Button small variant="ghost" disabled={step === 'running'} onClick={() => setStep('resting')}>
            {t('取消')}
          </Button>
          <BusyButton small variant="primary" busy={step === 'running'} onClick={run}>
            {t('确认压缩')}
          </BusyButton>
        </div>
      )}
    </>
  )
}
