import { Heart } from 'lucide-react'
import type { RoleCard } from '../../core/api/types'
import { useI18n } from '../../core/i18n/LanguageProvider'
import { IconButton } from '../../shell/kit/ui'
import './favoriteButton.css'

interface FavoriteButtonProps {
  readonly card: RoleCard
  readonly onFav: (card: RoleCard) => void
}

export function FavoriteButton({ card, onFav }: FavoriteButtonProps) {
  const { t } = useI18n()
  const { name, favorited } = card
  return (
    <IconButton
      small
      className="qc-fav"
      label={t(favorited ? '取消收藏 {name}' : '收藏 {name}', { name })}
      aria-pressed={favorited}
      onClick={event => {
        event.stopPropagation()
        onFav(card)
      }}
    >
      <Heart size={16} className="qc-icon" />
    </IconButton>
  )
}
