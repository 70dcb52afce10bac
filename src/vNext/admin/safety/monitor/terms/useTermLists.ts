import type { Blocklist, BlocklistCategory, BlocklistCategoryRef } from '../../../../core/api/types'
import { useApi } from '../../../../core/contexts'
import { useUnfinished } from '../../../../shell/kit/data/drafts'
import { useAsyncResource } from '../../../../shell/kit/data/useAsyncResource'
import { useKept } from '../../../../shell/kit/data/useKept'
import { useLocalChanges } from '../../../../shell/kit/data/useLocalChanges'

interface OpenList extends BlocklistCategoryRef {
  readonly isOpen: boolean
  /** Counts the openings: each begins with what is saved. */
  readonly opening: number
}

const NOTHING_OPEN: OpenList = { category: '', action: 'block', isOpen: false, opening: 0 }

/** In drafts. */
export const TERMS_EDITOR = 'blocklist-terms'

export type TermLists = ReturnType<typeof useTermLists>

/** A category may have a list at both levels. */
export const listId = ({ category, action }: BlocklistCategoryRef): string => `${action}.${category}`

export const listOf = (
  lists: readonly BlocklistCategory[] | undefined,
  wanted: BlocklistCategoryRef,
): BlocklistCategory | undefined => lists?.find(list => listId(list) === listId(wanted))

/** The words that the filter looks for, and which list is being edited. */
export function useTermLists(onChanged: () => void) {
  const { admin } = useApi()
  const loaded = useAsyncResource(() => admin.moderationBlocklist(), [admin])
  const [blocklist, change] = useLocalChanges(loaded.data)
  const [opened, setOpened] = useKept('terms', NOTHING_OPEN)
  const edit = ({ category, action }: BlocklistCategoryRef) =>
    setOpened(({ opening }) => ({ category, action, isOpen: true, opening: opening + 1 }))
  useUnfinished(TERMS_EDITOR, blocklist?.categories, listId, list => {
    if (list && !opened.isOpen) edit(list)
  })

  return {
    lists: blocklist?.categories,
    error: loaded.error,
    reload: loaded.reload,
    opened,
    edit,
    close: () => setOpened(now => ({ ...now, isOpen: false })),
    /** A change answers with all lists. */
    take: (answer: Blocklist) => {
      change(() => answer)
      onChanged()
    },
  }
}
