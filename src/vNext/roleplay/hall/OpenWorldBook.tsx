import { useEffect, useState } from 'react'
import type { OwnerRoleCard } from '../../core/api/types'
import { useSession } from '../../core/contexts'
import { hasDraft } from '../../shell/kit/data/drafts'
import type { useSheetAbout } from '../../shell/kit/ui/modal/useSheetAbout'
import { loreEditor } from '../own/editors'
import { WorldBookSheet } from './ownParts'

interface OpenWorldBookProps {
  readonly sheet: ReturnType<typeof useSheetAbout<OwnerRoleCard>>
  /** The user's own cards as last loaded: a change may have altered the one that the book belongs to. */
  readonly cards: readonly OwnerRoleCard[] | undefined
  readonly onChanged: () => void
}

/** The world book of the card that both halls let its owner open. */
export function OpenWorldBook({ sheet, cards, onChanged }: OpenWorldBookProps) {
  const { subject, visit, isOpen, show, close } = sheet
  const userId = useSession().user?.id
  const [isNew, setIsNew] = useState(true)
  // An entry was being written in it when the page went away.
  useEffect(() => {
    if (!cards || !isNew) return
    setIsNew(false)
    const unfinished = cards.find(card => hasDraft(userId, loreEditor(card)))
    if (unfinished) show(unfinished)
  }, [cards, isNew, userId, show])

  if (!subject) return null
  const card = cards?.find(({ id }) => id === subject.id) ?? subject
  return <WorldBookSheet key={visit} open={isOpen} card={card} onClose={close} onChanged={onChanged} />
}
