import { RotateCcw, Volume2 } from 'lucide-react'
import { useEffect, useRef } from 'react'
import type { RoleCard } from '../../core/api/types'
import { useI18n } from '../../core/i18n/LanguageProvider'
import { playAudioClip, stopAudioClip } from '../../shell/kit/device/audioClip'
import { Button } from '../../shell/kit/ui'
import { useRoleplayMedia } from '../roleplayMedia'
import { voiceLabel } from './voices'

interface GreetingVoiceProps {
  readonly card: Pick<RoleCard, 'id' | 'greetingAudioUrl'>
  readonly voiceId: string | null
}

/** The character's greeting, to be heard before one starts. It falls silent with the sheet. */
export function GreetingVoice({ card, voiceId }: GreetingVoiceProps) {
  const { t } = useI18n()
  const { src, failed, retry } = useRoleplayMedia(card.id, 'greeting', card.greetingAudioUrl)
  const clip = useRef<HTMLAudioElement>(undefined)
  useEffect(() => () => stopAudioClip(clip.current), [])

  if (!card.greetingAudioUrl) return null
  const play = () => {
    if (src) clip.current = playAudioClip(src)
  }
  return (
    <div className="rp-voice">
      <Button small disabled={!src} onClick={play}>
        <Volume2 size={15} className="qc-icon" />
        {t('语音试听')}
      </Button>
      {failed && (
        <Button small variant="text" onClick={retry}>
          <RotateCcw size={14} className="qc-icon" />
          {t('重试试听')}
        </Button>
      )}
      {voiceId && <span>{t(voiceLabel(voiceId))}</span>}
    </div>
  )
}
