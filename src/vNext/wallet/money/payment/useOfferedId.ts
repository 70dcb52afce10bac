import { useKept } from '../../../shell/kit/data/useKept'

/**
 * The chosen one of some offers. It stays while it is offered, whatever else changes; until something is
 * chosen, it is the offer in the preferred place or the first.
 */
export function useOfferedId<Id extends string>(
  name: string,
  offers: readonly { readonly id: Id }[],
  preferred: number,
): readonly [Id | null, (id: Id) => void] {
  const [chosen, choose] = useKept<Id | null>(name, null)
  // Before the offers are there, nothing speaks against it.
  const isOffered = offers.length === 0 || offers.some(({ id }) => id === chosen)
  const offered = isOffered ? chosen : ((offers[preferred] ?? offers[0])?.id ?? null)
  // Kept, so that a renewed list does not move an amount that the user is about to pay.
  if (offered !== chosen) choose(offered)
  return [offered, choose]
}
