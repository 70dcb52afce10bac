import { createStore, type StoreApi } from 'zustand/vanilla'
import { toApiError } from '../../../core/errors'
import { translate } from '../../../core/i18n/translate'
import { stopAudioClip } from '../../../shell/kit/device/audioClip'
import { classifyOrigin } from '../composerSlots'
import { appendToDraft } from '../composerState'
import type { Composer } from '../createComposer'
import { isMicExplained, markMicExplained } from './micExplained'
import { RecordError, recordErrorText, startVoiceRecording, type VoiceRecording } from './recorder'

const TAP_MS = 400
const CANCEL_SLIDE_PX = 60
export const TRANSCRIBE_TIMEOUT_MS = 30_000
const NOT_CONFIGURED = 'TRANSCRIBE_UNCONFIGURED'

/** Settles like the promise, or fails once the time is over; the work itself goes on. */
export function withTimeout<T>(promise: Promise<T>, ms: number, makeError: () => unknown): Promise<T> {
  return new Promise((resolve, reject) => {
    const timer = setTimeout(() => reject(makeError()), ms)
    promise.then(resolve, reject).finally(() => clearTimeout(timer))
  })
}

export interface VoiceState {
  readonly isRecording: boolean
  /** The finger has slid up: letting go now cancels. */
  readonly isCancelArmed: boolean
  /** The server cannot transcribe. */
  readonly isUnavailable: boolean
  /** The first press explains what is about to happen. */
  readonly isExplaining: boolean
}

export interface HoldToTalk {
  readonly store: StoreApi<VoiceState>
  press(y: number): void
  move(y: number): void
  release(): void
  /** The press was taken away, or its conversation was. */
  cancel(): void
  confirmExplanation(): void
  closeExplanation(): void
}

interface Hold {
  readonly y: number
  readonly since: number
  readonly start: AbortController
  recording: VoiceRecording | null
}

export function createHoldToTalk(composer: Composer, startRecording = startVoiceRecording): HoldToTalk {
  const { api, toast } = composer
  const store = createStore<VoiceState>(() => ({
    isRecording: false,
    isCancelArmed: false,
    isUnavailable: false,
    isExplaining: false,
  }))
  let hold: Hold | null = null

  async function begin(current: Hold): Promise<void> {
    // The microphone would take a character's voice for the user's.
    stopAudioClip()
    try {
      const recording = await startRecording(current.start.signal)
      if (hold === current) current.recording = recording
      else recording.cancel()
    } catch (error) {
      if (hold !== current) return
      hold = null
      store.setState({ isRecording: false, isCancelArmed: false })
      toast(recordErrorText(error))
    }
  }

  function finish(isForced: boolean): void {
    if (!hold) return
    const { start, recording, since } = hold
    const isCancelled = isForced || store.getState().isCancelArmed
    const isTap = Date.now() - since < TAP_MS
    hold = null
    store.setState({ isRecording: false, isCancelArmed: false })
    if (!recording) start.abort()
    else if (!isCancelled && !isTap) void transcribe(recording)
    else {
      recording.cancel()
      if (!isCancelled) toast(translate('按住说话，松开发送'))
    }
  }

  async function transcribe(recording: VoiceRecording): Promise<void> {
    const started = composer.origin()
    const isInSight = () => classifyOrigin(started, composer.origin()) === 'current'
    composer.applyOrStash(started, held => ({ ...held, voiceTranscribing: true }))
    try {
      const audio = await recording.stop()
      const tooLate = () => new Error(translate('转文字超时，请重试'))
      const answer = await withTimeout(api.speech.transcribe({ audio }), TRANSCRIBE_TIMEOUT_MS, tooLate)
      const text = answer.text.trim()
      if (!text) {
        if (isInSight()) toast(translate('没听清，请再说一次'))
        return
      }
      const place = composer.applyOrStash(started, held => ({
        ...held,
        draft: appendToDraft(held.draft, text),
      }))
      if (place === 'current') composer.focus()
      if (place === 'stash') toast(translate('转写完成，文字已放回发起时的对话'))
    } catch (error) {
      if (!isInSight()) return
      const isClosed = !(error instanceof RecordError) && toApiError(error).code === NOT_CONFIGURED
      if (isClosed) store.setState({ isUnavailable: true })
      toast(isClosed ? translate('语音输入暂未开放') : recordErrorText(error))
    } finally {
      composer.applyOrStash(started, held => ({ ...held, voiceTranscribing: false }))
    }
  }

  return {
    store,
    press(y) {
      if (hold || composer.store.getState().voiceTranscribing) return
      if (!isMicExplained()) return store.setState({ isExplaining: true })
      hold = { y, since: Date.now(), start: new AbortController(), recording: null }
      store.setState({ isRecording: true, isCancelArmed: false })
      void begin(hold)
    },
    move(y) {
      if (hold) store.setState({ isCancelArmed: hold.y - y > CANCEL_SLIDE_PX })
    },
    release: () => finish(false),
    cancel: () => finish(true),
    confirmExplanation() {
      markMicExplained()
      store.setState({ isExplaining: false })
    },
    closeExplanation: () => store.setState({ isExplaining: false }),
  }
}
