import { useEffect, useRef, useState } from 'react'
import type { ErrorCode } from '../../core/api/errorCodes'
import type { QichuanApi } from '../../core/api/QichuanApi'
import { useApi, useSession } from '../../core/contexts'
import { isApiError, toApiError, writeFailure } from '../../core/errors'
import { useI18n } from '../../core/i18n/LanguageProvider'
import { playAudioClip, readyPlayer, stopAudioClip } from '../../shell/kit/device/audioClip'
import { createMediaUrl, releaseMediaUrl } from '../../shell/kit/device/mediaUrl'
import { useToast } from '../../shell/kit/ui'

export type VoicePhase = 'idle' | 'loading' | 'playing'

const FAILURE_TEXTS = new Map<ErrorCode, string>([
  ['ROLEPLAY_ATTEST_REQUIRED', '请先在角色空间完成成年确认'],
  ['ROLEPLAY_TTS_EMPTY', '这条回复没有可朗读的台词'],
  ['ROLEPLAY_TTS_UNCONFIGURED', '语音服务暂未开通'],
])

interface HeldVoice {
  /** The audio of this reply, kept so that hearing it again costs nothing. */
  url?: string
  clip?: HTMLAudioElement
}

/** The voice of one reply for one user; `press` plays and stops it. */
export function useReplyVoice(
  messageId: string,
  userId: string,
): { readonly phase: VoicePhase; readonly press: () => void } {
  const api = useApi()
  const { store } = useSession()
  const { t } = useI18n()
  const showToast = useToast()
  const [phase, setPhase] = useState<VoicePhase>('idle')
  // A new record for every reply, user and client: late audio finds that its record is no longer held.
  const held = useRef<HeldVoice>({})

  // biome-ignore lint/correctness/useExhaustiveDependencies: another reply or client ends this voice
  useEffect(() => {
    const letGo = () => {
      const { clip, url } = held.current
      held.current = {}
      if (clip) stopAudioClip(clip)
      if (url) releaseMediaUrl(url)
      setPhase('idle')
    }
    const unsubscribe = store.subscribe(() => {
      if (store.getUser()?.id !== userId) letGo()
    })
    return () => {
      unsubscribe()
      letGo()
    }
  }, [api, messageId, store, userId])

  const play = (voice: HeldVoice, url: string, player?: HTMLAudioElement) => {
    const rest = () => {
      if (held.current === voice) setPhase('idle')
    }
    voice.clip = playAudioClip(url, rest, player)
    setPhase('playing')
  }

  const synthesise = async (voice: HeldVoice) => {
    const isCurrent = () => held.current === voice && store.getUser()?.id === userId
    const player = readyPlayer()
    setPhase('loading')
    try {
      const url = await fetchVoice(api, messageId, isCurrent)
      if (!url) return
      voice.url = url
      play(voice, url, player)
    } catch (failure) {
      if (!isCurrent()) return
      setPhase('idle')
      showToast(t(failureText(failure)))
    }
  }

  const press = () => {
    const voice = held.current
    if (phase === 'playing') stopAudioClip()
    else if (voice.url) play(voice, voice.url)
    else if (phase === 'idle') void synthesise(voice)
  }
  return { phase, press }
}

function failureText(failure: unknown): string {
  const error = isApiError(failure) ? failure : null
  return (error && FAILURE_TEXTS.get(error.code)) || error?.message || '语音生成失败，请重试'
}

/** The address of the audio, or null when nobody waits for it any more. */
async function fetchVoice(
  api: QichuanApi,
  messageId: string,
  isCurrent: () => boolean,
): Promise<string | null> {
  // A reply is paid for once, however often it is asked for.
  const { audio } = await api.roleplay.tts(messageId).catch(failure => {
    throw writeFailure(toApiError(failure), true)
  })
  if (!isCurrent()) return null
  if (audio.url.startsWith('data:')) return audio.url
  const file = await api.roleplay.ttsContent(audio.id)
  return isCurrent() ? createMediaUrl(file) : null
}
