import type { CSSProperties } from 'react'
import type { RoleCard } from '../../core/api/types'
import { roleplayCardPalette } from '../tavern/palettes'
import './characterInitial.css'

/** Instead of a picture: the first character of the name, on the colour that the character has in the chat. */
export function CharacterInitial({ card }: { readonly card: RoleCard }) {
  const tint = { '--tint': roleplayCardPalette(card).ink } as CSSProperties
  return (
    <i className="rp-initial" style={tint}>
      {[...card.name][0]}
    </i>
  )
}
