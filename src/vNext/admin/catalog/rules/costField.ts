import { microsFromText } from '../../shared/yuanText'

/** What the text in a cost field does to the cost that is stored. */
export type CostChange =
  | { readonly kind: 'keep' }
  | { readonly kind: 'clear' }
  | { readonly kind: 'invalid' }
  | { readonly kind: 'set'; readonly micro: number }

export function costFieldChange(text: string, stored: number | null | undefined): CostChange {
  const hasStored = typeof stored === 'number' && stored > 0
  if (text.trim() === '') return { kind: hasStored ? 'clear' : 'keep' }
  const micro = microsFromText(text)
  if (micro === null) return { kind: 'invalid' }
  return hasStored && micro === stored ? { kind: 'keep' } : { kind: 'set', micro }
}

/** As a field of a save: left out it keeps the stored cost, null clears it. */
export function costChangeToPatch(
  change: Exclude<CostChange, { kind: 'invalid' }>,
): number | null | undefined {
  if (change.kind === 'set') return change.micro
  return change.kind === 'clear' ? null : undefined
}
