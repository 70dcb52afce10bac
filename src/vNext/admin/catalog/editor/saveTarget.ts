/** Where a save goes. */
export type SaveTarget =
  | { readonly kind: 'save'; readonly id: string; readonly renameTo: string | null }
  /** A new model would overwrite one that is there. */
  | { readonly kind: 'on-shelf' }
  /** The new name belongs to another model. */
  | { readonly kind: 'taken' }
  /** Saved now, a model that somebody deleted or renamed would come back under its old name. */
  | { readonly kind: 'gone' }

/** Decides by the ids that are on the shelf right now; `storedId` is null for a new model. */
export function saveTarget(ids: readonly string[], storedId: string | null, newId: string): SaveTarget {
  const isNewIdThere = ids.includes(newId)
  if (storedId === null) {
    return isNewIdThere ? { kind: 'on-shelf' } : { kind: 'save', id: newId, renameTo: null }
  }
  const isRenaming = newId !== storedId
  if (ids.includes(storedId)) {
    if (isRenaming && isNewIdThere) return { kind: 'taken' }
    return { kind: 'save', id: storedId, renameTo: isRenaming ? newId : null }
  }
  // Renamed before, by an attempt whose answer was lost.
  return isNewIdThere ? { kind: 'save', id: newId, renameTo: null } : { kind: 'gone' }
}
