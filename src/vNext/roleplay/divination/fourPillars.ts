import type { BaziChart } from '../../core/api/types'

/** The style key of each element; unknown ones look like earth. */
const FIVE_ELEMENT_KEYS: ReadonlyMap<string, string> = new Map(
  Object.entries({ 木: 'wood', 火: 'fire', 土: 'earth', 金: 'metal', 水: 'water' }),
)

export interface ElementShare {
  readonly element: string
  readonly styleKey: string
  readonly count: number
  /** Of the tallest bar, 0 to 100. */
  readonly percent: number
}

export function elementShares(counts: Readonly<Record<string, number>> | undefined): ElementShare[] {
  const entries = Object.entries(counts ?? {})
  const scale = Math.max(1, ...entries.map(([, count]) => count))
  return entries.map(([element, count]) => ({
    element,
    styleKey: FIVE_ELEMENT_KEYS.get(element) ?? 'earth',
    count,
    percent: (count / scale) * 100,
  }))
}

/** Which luck cycle runs in the chart's current year, by nominal age; -1 when that cannot be told. */
export function currentLuckCycle({
  solarText,
  currentYear,
  luckCycles,
}: Partial<Pick<BaziChart, 'solarText' | 'currentYear' | 'luckCycles'>>): number {
  const birthYear = /^\d{4}/.exec(solarText ?? '')?.[0]
  if (!birthYear || !currentYear || !luckCycles) return -1
  const age = currentYear.year - Number(birthYear) + 1
  return luckCycles.findLastIndex(({ startAge }) => startAge <= age)
}
