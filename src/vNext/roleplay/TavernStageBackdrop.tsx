import type { RoleCard } from '../core/api/types'
import { useI18n } from '../core/i18n/LanguageProvider'
import { useRoleplayMedia } from './roleplayMedia'
import './tavern/stage.css'

/** The character at the head of the conversation; nothing until there is a picture to show. */
export function TavernStageBackdrop({
  card,
}: {
  readonly card: Pick<RoleCard, 'id' | 'name' | 'tags' | 'portraitUrl' | 'avatarUrl'>
}) {
  const { t } = useI18n()
  const { src } = useRoleplayMedia(
    card.id,
    card.portraitUrl ? 'portrait' : 'avatar',
    card.portraitUrl || card.avatarUrl,
  )
  if (!src) return null
  return (
    <div className="qc-tav-stage" aria-hidden="true">
      <img src={src} alt="" />
      <div className="qc-tav-stage-melt" />
      <p>
        <b>{card.name}</b>
        {[...card.tags.slice(0, 2), t('内容由 AI 生成')].join(' · ')}
      </p>
    </div>
  )
}
