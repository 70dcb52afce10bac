import { useCallback, useState } from 'react'

type Ids = ReadonlySet<string>

/** All of them go when all were in, else all come in. */
export function toggled(selected: Ids, ids: readonly string[]): Ids {
  const next = new Set(selected)
  const wereAllIn = ids.length > 0 && ids.every(id => selected.has(id))
  for (const id of ids) {
    if (wereAllIn) next.delete(id)
    else next.add(id)
  }
  return next
}

/** Which of the rows in sight are selected; a row that a filter hides is no longer. */
export function useSelection(rows: readonly { readonly id: string }[]) {
  const [selected, setSelected] = useState<Ids>(new Set())
  const [seenRows, setSeenRows] = useState(rows)
  if (seenRows !== rows) {
    setSeenRows(rows)
    const kept = rows.filter(({ id }) => selected.has(id)).map(({ id }) => id)
    if (kept.length < selected.size) setSelected(new Set(kept))
  }
  const toggle = useCallback((id: string) => setSelected(selected => toggled(selected, [id])), [])
  const toggleAll = useCallback(
    (ids: readonly string[]) => setSelected(selected => toggled(selected, ids)),
    [],
  )
  const clear = useCallback(() => setSelected(new Set()), [])
  return { selected, toggle, toggleAll, clear }
}
