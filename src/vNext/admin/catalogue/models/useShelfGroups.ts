import { startTransition, useCallback, useMemo, useState } from 'react'
import type { AdminModel } from '../../../core/api/types'
import { type GroupMode, groupShelfModels } from './shelfGroups'
import { readCollapsedGroups, readGroupMode, writeCollapsedGroups, writeGroupMode } from './shelfView'

/** The shelf in groups that open and close, as somebody left them on this device. */
export function useShelfGroups(models: readonly AdminModel[]) {
  const [mode, setMode] = useState(readGroupMode)
  const [collapsedByMode, setCollapsedByMode] = useState(readCollapsedGroups)
  const groups = useMemo(() => groupShelfModels(models, mode), [models, mode])
  // Until somebody touches them, groups with nothing for users are out of the way.
  const stored = collapsedByMode[mode]
  const collapsed = useMemo(
    () => stored ?? groups.filter(({ online }) => online === 0).map(({ key }) => key),
    [stored, groups],
  )

  const collapse = useCallback(
    (keys: readonly string[]) => {
      const next = { ...collapsedByMode, [mode]: keys }
      startTransition(() => setCollapsedByMode(next))
      writeCollapsedGroups(next)
    },
    [collapsedByMode, mode],
  )

  return {
    mode,
    groups,
    /** The keys of those that show none of their models. */
    collapsed,
    arrangeBy: (next: GroupMode) => {
      setMode(next)
      writeGroupMode(next)
    },
    toggle: useCallback(
      (key: string) =>
        collapse(collapsed.includes(key) ? collapsed.filter(other => other !== key) : [...collapsed, key]),
      [collapse, collapsed],
    ),
    expandAll: () => collapse([]),
    collapseAll: () => collapse(groups.map(({ key }) => key)),
  }
}
