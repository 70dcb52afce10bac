import { useState } from 'react'
import type { Blocklist, BlocklistCategory, BlocklistCategoryRef } from '../../../../core/api/types'
import { useApi } from '../../../../core/contexts'
import { useAsyncResource } from '../../../../shell/kit/data/useAsyncResource'
import { useKept } from '../../../../shell/kit/data/useKept'

interface OpenList extends BlocklistCategoryRef {
  readonly isOpen: boolean
  /** Counts the openings: each begins with what is saved. */
  readonly opening: number
}

const NOTHING_OPEN: OpenList = { category: '', action: 'block', isOpen: false, opening: 0 }

export type TermLists = ReturnType<typeof useTermLists>

/** A category may have a list at both levels. */
export const listOf = (
  lists: readonly BlocklistCategory[] | undefined,
  { category, action }: BlocklistCategoryRef,
): BlocklistCategory | undefined => lists?.find(list => list.category === category && list.action === action)

/** The words that the filter looks for, and which list is being edited. */
export function useTermLists(onChanged: () => void) {
  const { admin } = useApi()
  const loaded = useAsyncResource(() => admin.moderationBlocklist(), [admin])
  // A change answers with all lists.
  const [changed, setChanged] = useState<Blocklist | null>(null)
  const [opened, setOpened] = useKept('terms', NOTHING_OPEN)

  return {
    lists: (changed ?? loaded.data)?.categories,
    error: loaded.error,
    reload: loaded.reload,
    opened,
    edit: ({ category, action }: BlocklistCategoryRef) =>
      setOpened(({ opening }) => ({ category, action, isOpen: true, opening: opening + 1 })),
    close: () => setOpened(now => ({ ...now, isOpen: false })),
    take: (answer: Blocklist) => {
      setChanged(answer)
      onChanged()
    },
  }
}
