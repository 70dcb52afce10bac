import { createContext, useSyncExternalStore } from 'react'

/** Ticked rows. Each row listens for itself: one tick does not draw a list of thousands again. */
export interface Selection {
  /** In the order in which they were ticked; another set after each change. */
  readonly ids: () => ReadonlySet<string>
  readonly set: (ids: Iterable<string>, isTicked: boolean) => void
  /** These and no others. */
  readonly replace: (ids: Iterable<string>) => void
  readonly subscribe: (onChange: () => void) => () => void
}

export function createSelection(): Selection {
  const listeners = new Set<() => void>()
  let ids: ReadonlySet<string> = new Set()
  const replace = (next: Iterable<string>) => {
    ids = new Set(next)
    for (const listener of [...listeners]) listener()
  }
  return {
    ids: () => ids,
    set(changed, isTicked) {
      const next = new Set(ids)
      for (const id of changed) {
        if (isTicked) next.add(id)
        else next.delete(id)
      }
      replace(next)
    },
    replace,
    subscribe(onChange) {
      listeners.add(onChange)
      return () => listeners.delete(onChange)
    },
  }
}

export const SelectionContext = createContext<Selection>(createSelection())

export const useSelectedIds = ({ subscribe, ids }: Selection): ReadonlySet<string> =>
  useSyncExternalStore(subscribe, ids)

export const useIsSelected = ({ subscribe, ids }: Selection, id: string): boolean =>
  useSyncExternalStore(subscribe, () => ids().has(id))
