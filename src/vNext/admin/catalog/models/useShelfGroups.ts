import { startTransition, useCallback, useMemo, useRef, useState } from 'react'
import type { AdminModel } from '../../../core/api/types'
import { type GroupMode, groupShelfModels } from './shelfGroups'
import { readCollapsedGroups, readGroupMode, writeCollapsedGroups, writeGroupMode } from './shelfView'

type Keys = readonly string[]

/** The shelf in groups that open and close, as somebody left them on this device. */
export function useShelfGroups(models: readonly AdminModel[]) {
  const [mode, setMode] = useState(readGroupMode)
  const [collapsedByMode, setCollapsedByMode] = useState(readCollapsedGroups)
  const groups = useMemo(() => groupShelfModels(models, mode), [models, mode])
  // Until somebody touches them, groups with nothing for users are out of the way.
  const untouched = useMemo(() => groups.filter(({ online }) => online === 0).map(({ key }) => key), [groups])

  // A long list takes its time to fold: the next press must know of the last one before that is drawn.
  const latest = useRef(collapsedByMode)
  const collapse = useCallback(
    (change: (collapsed: Keys) => Keys) => {
      const next = { ...latest.current, [mode]: change(latest.current[mode] ?? untouched) }
      latest.current = next
      writeCollapsedGroups(next)
      startTransition(() => setCollapsedByMode(next))
    },
    [mode, untouched],
  )

  return {
    mode,
    groups,
    /** The keys of those that show none of their models. */
    collapsed: collapsedByMode[mode] ?? untouched,
    arrangeBy: (next: GroupMode) => {
      setMode(next)
      writeGroupMode(next)
    },
    toggle: useCallback(
      (key: string) =>
        collapse(keys => (keys.includes(key) ? keys.filter(other => other !== key) : [...keys, key])),
      [collapse],
    ),
    expandAll: () => collapse(() => []),
    collapseAll: () => collapse(() => groups.map(({ key }) => key)),
  }
}
