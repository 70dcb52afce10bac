import { Square, Volume2 } from 'lucide-react'
import { useSession } from '../core/contexts'
import { useI18n } from '../core/i18n/LanguageProvider'
import { classes, Spinner } from '../shell/kit/ui'
import './media/ttsButton.css'
import { useReplyVoice, type VoicePhase } from './media/useReplyVoice'
import { useRoleplayTts } from './roleplayStatus'

const LOOKS = {
  idle: { icon: <Volume2 size={13} className="qc-icon" />, caption: '语音', name: '播放角色语音' },
  loading: { icon: <Spinner size={13} />, caption: '生成中…', name: '正在生成角色语音' },
  playing: { icon: <Square size={13} className="qc-icon" />, caption: '停止', name: '停止角色语音' },
} as const satisfies Record<VoicePhase, unknown>

interface VoiceProps {
  /** The backend's id of a finished answer. */
  readonly messageId: string
}

/** Reads an answer aloud in the character's voice; nothing where there is no voice. */
export function RoleplayTtsButton({ messageId }: VoiceProps) {
  const { user } = useSession()
  const { available } = useRoleplayTts()
  return available && user ? <VoiceButton messageId={messageId} userId={user.id} /> : null
}

function VoiceButton({ messageId, userId }: VoiceProps & { readonly userId: string }) {
  const { t } = useI18n()
  const { phase, press } = useReplyVoice(messageId, userId)
  const { icon, caption, name } = LOOKS[phase]
  const isBusy = phase === 'loading'
  return (
    <button
      type="button"
      className={classes('qc-rp-tts-btn', phase === 'playing' && 'is-playing')}
      aria-label={t(name)}
      aria-busy={isBusy || undefined}
      disabled={isBusy}
      onClick={press}
    >
      {icon}
      {t(caption)}
    </button>
  )
}
