import { Plus } from 'lucide-react'
import type { Conversation, RoleCard } from '../../core/api/types'
import { useI18n } from '../../core/i18n/LanguageProvider'
import { classes } from '../../shell/kit/ui'
import { CharacterGridCard, FeaturedCardsRow } from './CharacterCards'
import { pickFeaturedCards } from './featuredCards'
import { ResumeRoleplayCard } from './ResumeRoleplayCard'
import type { ResumableRoleplay } from './resumable'

interface PlazaProps {
  readonly cards: readonly RoleCard[]
  readonly resumable: ResumableRoleplay | null
  readonly onResume: (conversation: Conversation) => void
  readonly onOpen: (cardId: string) => void
  /** Without it nobody creates characters here. */
  readonly onCreate?: (() => void) | undefined
}

/** The company of official characters: who is on tonight in front, everybody else behind. */
export function Plaza({ cards, resumable, onResume, onOpen, onCreate }: PlazaProps) {
  const { t } = useI18n()
  const featured = pickFeaturedCards(cards)
  const guests = cards.filter(card => !featured.includes(card))
  const n = guests.length
  return (
    <>
      {(resumable || featured.length > 0) && (
        <div className={classes('rp-front', resumable && featured.length > 0 && 'has-resume')}>
          {resumable && <ResumeRoleplayCard {...resumable} onOpen={onResume} />}
          <FeaturedCardsRow cards={featured} onOpen={onOpen} />
        </div>
      )}
      {n > 0 && (
        <h2 className="qc-section-title">
          {t('满堂宾客')}
          <span className="rp-count">
            {t(featured.length > 0 ? '其余 {n} 位在座' : '{n} 位角色在座', { n })}
          </span>
        </h2>
      )}
      {(n > 0 || onCreate) && (
        <div className="rp-guests">
          {guests.map(card => (
            <CharacterGridCard key={card.id} card={card} onOpen={onOpen} />
          ))}
          {onCreate && (
            <button type="button" className="rp-guest is-new" onClick={onCreate}>
              <Plus size={24} className="qc-icon" />
              <b>{t('创建我的角色')}</b>
              {/* No line begins with a dot. */}
              <p>{t('写人设 · 配立绘 · 机审后可上架').replaceAll(' ·', '\u00a0·')}</p>
            </button>
          )}
        </div>
      )}
      <p className="rp-legal">{t('角色与语音均由 AI 生成 · 纯属虚构 · 未满 18 周岁请勿使用')}</p>
    </>
  )
}
