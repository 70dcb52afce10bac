import { ArrowRight } from 'lucide-react'
import { memo } from 'react'
import type { RoleCard } from '../../core/api/types'
import { useI18n } from '../../core/i18n/LanguageProvider'
import { useRoleplayMedia } from '../roleplayMedia'
import { CharacterInitial } from './CharacterInitial'
import './characterCards.css'
import { useComesNear } from './nearView'

interface CharacterCardProps {
  readonly card: RoleCard
  readonly onOpen: (cardId: string) => void
}

const usePicture = ({ id, avatarUrl, portraitUrl }: RoleCard, isWanted = true) =>
  useRoleplayMedia(id, portraitUrl ? 'portrait' : 'avatar', isWanted ? portraitUrl || avatarUrl : null)

interface FeaturedCardsRowProps {
  readonly cards: readonly RoleCard[]
  readonly onOpen: (cardId: string) => void
}

export function FeaturedCardsRow({ cards, onOpen }: FeaturedCardsRowProps) {
  const { t } = useI18n()
  if (cards.length === 0) return null
  return (
    <ul className="rp-featured" aria-label={t('今夜登台')}>
      {cards.map(card => (
        <FeaturedCharacterCard key={card.id} card={card} onOpen={onOpen} />
      ))}
    </ul>
  )
}

/** A poster; nobody stands on stage without a picture. */
const FeaturedCharacterCard = memo(function FeaturedCharacterCard({ card, onOpen }: CharacterCardProps) {
  const { t } = useI18n()
  const { src, failed } = usePicture(card)
  if (failed) return null
  // Keeps the place, so that the guests below do not move when the picture comes.
  if (!src) return <li className="rp-star" aria-hidden="true" />
  return (
    <li>
      <button type="button" className="rp-star" onClick={() => onOpen(card.id)}>
        <img src={src} alt="" />
        <small>{t('今夜登台')}</small>
        <b>{card.name}</b>
        {card.intro && <p>{card.intro}</p>}
        <span>
          {t('入座')}
          <ArrowRight size={15} className="qc-icon" />
        </span>
      </button>
    </li>
  )
})

export const CharacterGridCard = memo(function CharacterGridCard({ card, onOpen }: CharacterCardProps) {
  const [ref, isNear] = useComesNear()
  const { src } = usePicture(card, isNear)
  return (
    <button ref={ref} type="button" className="rp-guest" onClick={() => onOpen(card.id)}>
      {src && <img src={src} alt="" />}
      {isNear && !src && <CharacterInitial card={card} />}
      <b>{card.name}</b>
      {card.intro && <p>{card.intro}</p>}
    </button>
  )
})
