/** The ids in the order that was stored; none unless it names exactly the present ones, each once. */
export function parseStoredOrder(stored: string | null, ids: readonly string[]): readonly string[] | null {
  if (!stored) return null
  try {
    const order: unknown = JSON.parse(stored)
    if (!Array.isArray(order) || order.length !== ids.length) return null
    const known = new Set<unknown>(order)
    return known.size === ids.length && ids.every(id => known.has(id)) ? order : null
  } catch {
    return null
  }
}

/** Moves one element; `to` counts the places of the list as it was, its end included. */
export function moveItem<T>(list: readonly T[], from: number, to: number): T[] {
  const moved = [...list]
  const taken = from < 0 ? [] : moved.splice(from, 1)
  moved.splice(to > from ? to - 1 : to, 0, ...taken)
  return moved
}

/** Puts the elements of a subset into a new order; they share the places that they had, the others keep theirs. */
export function applySubsetOrder<T>(
  full: readonly T[],
  subset: readonly T[],
  reordered: readonly T[],
): readonly T[] {
  const members = new Set(subset)
  const next = reordered.values()
  return full.map(element => (members.has(element) ? (next.next().value ?? element) : element))
}
