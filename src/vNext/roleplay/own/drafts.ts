import { useEffect, useState } from 'react'
import type { OwnerRoleCard, RoleCardType } from '../../core/api/types'
import { useSession } from '../../core/contexts'
import { unfinishedStorage } from '../../core/storage/safe'
import { useLatest } from '../../shell/kit/data/useLatest'

// What is being written stays in the tab while its form is open, for the case that the page goes away under
// it: an expired session, a reload. Closing the form removes it.

const NEW = 'new'

/** The user's id stands between dots: so it is found when the user signs out. */
const draftPrefix = (userId: string) => `qc.vnext.roleplay.draft.${userId}.`

/** `kind` is a type of card, or "lore" and the card; without an id it is a new one. */
export const draftKey = (userId: string, kind: string, id: string = NEW): string =>
  `${draftPrefix(userId)}${kind}.${id}`

/** The values of a form as they were left, where the form still has such fields. */
export function withDraft<Form extends object>(key: string, form: Form): Form {
  const stored = unfinishedStorage.getJson(key)
  if (typeof stored !== 'object' || stored === null) return form
  const draft: Readonly<Record<string, unknown>> = { ...stored }
  const kept = Object.entries(form).filter(([field, value]) => typeof draft[field] === typeof value)
  return { ...form, ...Object.fromEntries(kept.map(([field]) => [field, draft[field]])) }
}

/** The id of the card of this type whose form went away, or "new", or null. */
export function unfinishedCard(userId: string | undefined, type: RoleCardType): string | null {
  if (!userId) return null
  const prefix = `${draftPrefix(userId)}${type}.`
  return (
    unfinishedStorage
      .keys()
      .find(key => key.startsWith(prefix))
      ?.slice(prefix.length) ?? null
  )
}

/** Once the user's cards are there, opens the form again that went away with the page. */
export function useUnfinishedCard(
  type: RoleCardType,
  ownCards: readonly OwnerRoleCard[] | undefined,
  open: (card: OwnerRoleCard | null) => void,
): void {
  const userId = useSession().user?.id
  const latest = useLatest(open)
  // As the page found it: a form opened since then is no business of this.
  const [id, setId] = useState(() => unfinishedCard(userId, type))
  useEffect(() => {
    if (!ownCards || id === null) return
    setId(null)
    const card = ownCards.find(card => card.id === id)
    if (card || id === NEW) latest.current(card ?? null)
    // Deleted elsewhere: nobody can finish it.
    else if (userId) unfinishedStorage.remove(draftKey(userId, type, id))
  }, [ownCards, id, latest, userId, type])
}
