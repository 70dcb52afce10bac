import { createContext, useCallback, useMemo } from 'react'
import { useKept } from '../../shell/kit/data/useKept'
import { noop } from '../../shell/kit/ui'

export interface OpenRows {
  readonly ids: readonly string[]
  readonly toggle: (id: string) => void
}

/** Which rows show all their details. Cells read it here, so that the columns stay what they are. */
export const OpenRowsContext = createContext<OpenRows>({ ids: [], toggle: noop })

const NONE: readonly string[] = []

/** The rows that are unfolded, also after "back" or a reload. */
export function useOpenRows(name: string): OpenRows {
  const [ids, setIds] = useKept(name, NONE)
  const toggle = useCallback(
    (id: string) => setIds(ids => (ids.includes(id) ? ids.filter(open => open !== id) : [...ids, id])),
    [setIds],
  )
  return useMemo(() => ({ ids, toggle }), [ids, toggle])
}
