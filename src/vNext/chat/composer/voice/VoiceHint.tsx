import { Mic } from 'lucide-react'
import { useEffect, useState } from 'react'
import { useStore } from 'zustand'
import { useI18n } from '../../../core/i18n/LanguageProvider'
import { ConfirmDialog, Spinner } from '../../../shell/kit/ui'
import { useComposer, useComposerState } from '../composerContext'
import { createHoldToTalk, type HoldToTalk } from './holdToTalk'

export function useHoldToTalk(): HoldToTalk {
  const composer = useComposer()
  const [voice] = useState(() => createHoldToTalk(composer))
  useEffect(() => {
    const stopListening = composer.onLeave(voice.cancel)
    return () => {
      stopListening()
      voice.cancel()
    }
  }, [composer, voice])
  return voice
}

/** What is happening while the user speaks, and the one-time explanation before it. */
export function VoiceHint({ voice }: { voice: HoldToTalk }) {
  const { t } = useI18n()
  const { isRecording, isCancelArmed, isExplaining } = useStore(voice.store)
  const isTranscribing = useComposerState(state => state.voiceTranscribing)
  return (
    <>
      <div className="qc-voice-hint" role="status">
        {isTranscribing && (
          <>
            <Spinner size={14} />
            {t('正在转文字…')}
          </>
        )}
        {isRecording && isCancelArmed && t('松开手指取消')}
        {isRecording && !isCancelArmed && (
          <>
            <Mic size={15} className="qc-icon" />
            {t('正在聆听，上滑取消')}
          </>
        )}
      </div>
      <ConfirmDialog
        open={isExplaining}
        title={t('开启语音输入')}
        message={t('按住麦克风说话，松开后转成文字。首次使用时系统会询问麦克风权限；只在按住期间录音。')}
        confirmText="知道了"
        onConfirm={voice.confirmExplanation}
        onCancel={voice.closeExplanation}
      />
    </>
  )
}
