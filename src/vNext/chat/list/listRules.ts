import type { Conversation } from '../../core/api/types'

/** Looks through what is loaded: titles and the last lines. */
export function filterConversations(
  conversations: readonly Conversation[],
  query: string,
): readonly Conversation[] {
  const wanted = query.trim().toLowerCase()
  if (!wanted) return conversations
  return conversations.filter(({ title, lastMessagePreview }) =>
    [title, lastMessagePreview].some(text => text?.toLowerCase().includes(wanted)),
  )
}

/** The selection without what is no longer listed; the same set when nothing was dropped. */
export function pruneSelection(
  selected: ReadonlySet<string>,
  listedIds: readonly string[],
): ReadonlySet<string> {
  const kept = listedIds.filter(id => selected.has(id))
  return kept.length === selected.size ? selected : new Set(kept)
}

export function toggleInSet(set: ReadonlySet<string>, id: string): ReadonlySet<string> {
  const next = new Set(set)
  if (!next.delete(id)) next.add(id)
  return next
}

/** Removes all of them when all were in, else adds those that were not. */
export function toggleAllInSet(set: ReadonlySet<string>, ids: readonly string[]): ReadonlySet<string> {
  if (ids.length === 0) return set
  if (!ids.every(id => set.has(id))) return new Set([...set, ...ids])
  const removed = new Set(ids)
  return new Set([...set].filter(id => !removed.has(id)))
}

export interface BatchTargets {
  readonly targets: readonly Conversation[]
  /** The conversation on the screen is one of them. */
  readonly hitsActive: boolean
}

export function batchTargets(
  conversations: readonly Conversation[],
  selected: ReadonlySet<string>,
  activeId: string | null | undefined,
): BatchTargets {
  const targets = conversations.filter(({ id }) => selected.has(id))
  return { targets, hitsActive: targets.some(({ id }) => id === activeId) }
}
