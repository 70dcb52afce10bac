import { BookOpenText, ChevronRight } from 'lucide-react'
import type { Conversation, RoleCard } from '../../core/api/types'
import { useI18n } from '../../core/i18n/LanguageProvider'
import { useRoleplayMedia } from '../roleplayMedia'
import { ScriptBookCover } from '../tavern/ScriptCover'
import './resumeCard.css'
import { previewLine, type ResumableRoleplay } from './resumable'

interface ResumeRoleplayCardProps extends ResumableRoleplay {
  readonly onOpen: (conversation: Conversation) => void
}

/** Where the last story stopped. */
export function ResumeRoleplayCard({ conv, card, onOpen }: ResumeRoleplayCardProps) {
  const { t } = useI18n()
  const isScript = card.type === 'script'
  const preview = previewLine(conv.lastMessagePreview)
  const line = isScript ? preview : preview || conv.title
  return (
    <button type="button" className="rp-resume" onClick={() => onOpen(conv)}>
      {isScript ? <ScriptBookCover card={card} className="is-mini" /> : <Face card={card} />}
      <span>
        <small>{isScript ? t('续上回') : `${t('续上回')} · ${card.name}`}</small>
        {isScript && <b>{card.name}</b>}
        {line && <p>{line}</p>}
      </span>
      <ChevronRight size={18} className="qc-icon" />
    </button>
  )
}

function Face({ card: { id, avatarUrl, portraitUrl } }: { readonly card: RoleCard }) {
  const { src } = useRoleplayMedia(id, avatarUrl ? 'avatar' : 'portrait', avatarUrl || portraitUrl)
  if (src) return <img src={src} alt="" />
  return (
    <i>
      <BookOpenText size={20} className="qc-icon" />
    </i>
  )
}
