import { useState } from 'react'
import type { AdminFeedbackItem } from '../../../core/api/types'
import { useKept } from '../../../shell/kit/data/useKept'

/**
 * Which feedback a sheet is open for. Closed, the sheet keeps it: opened for the same one again, it shows what it
 * had loaded.
 */
export function useFeedbackSheet(name: string, items: readonly AdminFeedbackItem[]) {
  const [openId, open] = useKept<string | null>(`${name} sheet`, null)
  const [lastId, setLastId] = useState(openId)
  if (openId !== null && openId !== lastId) setLastId(openId)
  return {
    item: items.find(({ id }) => id === lastId),
    open,
    props: { open: openId !== null, onClose: () => open(null) },
  }
}
