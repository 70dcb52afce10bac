import { useState } from 'react'
import type { AdminFeedbackItem } from '../../../core/api/types'
import { useKept } from '../../../shell/kit/data/useKept'

const isId = (stored: unknown) => stored === null || typeof stored === 'string'

/**
 * Which feedback a sheet is open for; `firstId` is the one that it opens for by itself. Closed, the sheet keeps it:
 * opened for the same one again, it shows what it had loaded.
 */
export function useFeedbackSheet(
  name: string,
  items: readonly AdminFeedbackItem[],
  firstId: string | null = null,
) {
  const [openId, open] = useKept(`${name} sheet`, firstId, isId)
  const [lastId, setLastId] = useState(openId)
  if (openId !== null && openId !== lastId) setLastId(openId)
  return {
    item: items.find(({ id }) => id === lastId),
    open,
    props: { open: openId !== null, onClose: () => open(null) },
  }
}
