import { Mic } from 'lucide-react'
import type { KeyboardEvent, PointerEvent } from 'react'
import { useStore } from 'zustand'
import { useI18n } from '../../../core/i18n/LanguageProvider'
import { swallowNextClick } from '../../../shell/kit/device/longPress'
import { IconButton, Spinner } from '../../../shell/kit/ui'
import { useComposerState } from '../composerContext'
import type { HoldToTalk } from './holdToTalk'
import { canRecordAudio } from './recorder'

/** Speaks while it is held: by a finger, the mouse or a key. */
export function MicButton({ voice, disabled }: { voice: HoldToTalk; disabled: boolean }) {
  const { t } = useI18n()
  const isUnavailable = useStore(voice.store, state => state.isUnavailable)
  const isTranscribing = useComposerState(state => state.voiceTranscribing)
  if (isUnavailable || !canRecordAudio()) return null

  const onPointerDown = (event: PointerEvent<HTMLButtonElement>) => {
    if (event.button !== 0) return
    try {
      event.currentTarget.setPointerCapture(event.pointerId)
    } catch {
      // Without capture the press still ends when it is released over the button.
    }
    voice.press(event.clientY)
    // The finger is still down as the explanation opens; lifting it would tap beside it, and close it.
    if (voice.store.getState().isExplaining) swallowNextClick()
  }
  const isHoldKey = ({ key }: KeyboardEvent) => key === ' ' || key === 'Enter'
  return (
    <IconButton
      label={t('按住说话')}
      title={t('按住说话，松开转成文字')}
      className="qc-mic"
      disabled={disabled || isTranscribing}
      onPointerDown={onPointerDown}
      onPointerMove={event => voice.move(event.clientY)}
      onPointerUp={voice.release}
      onPointerCancel={voice.cancel}
      onContextMenu={event => event.preventDefault()}
      onKeyDown={event => {
        if (!isHoldKey(event)) return
        event.preventDefault()
        if (!event.repeat) voice.press(0)
      }}
      onKeyUp={event => {
        if (isHoldKey(event)) voice.release()
      }}
      onBlur={voice.cancel}
    >
      {isTranscribing ? <Spinner size={18} /> : <Mic size={20} className="qc-icon" />}
    </IconButton>
  )
}
