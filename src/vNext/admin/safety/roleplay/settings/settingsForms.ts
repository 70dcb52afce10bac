import type { RoleplaySettings, RoleplaySettingsPatch } from '../../../../core/api/types'
import { microsToText } from '../../../catalog/rules/yuanText'

export const voicePriceForm = ({ ttsPricePerKcharMicrounits }: RoleplaySettings) => ({
  price: microsToText(ttsPricePerKcharMicrounits),
})

/** What a voice costs the platform, as far as it is known. */
export type TtsCostFloor =
  | { readonly kind: 'unknown' }
  | { readonly kind: 'cost-only'; readonly cost: number }
  | { readonly kind: 'cost-floor'; readonly cost: number; readonly floor: number }

const isPositive = (value: number | null | undefined): value is number =>
  typeof value === 'number' && Number.isFinite(value) && value > 0

export function ttsCostFloorInfo({
  ttsCostPerKcharMicrounits: cost,
  ttsPriceFloorMicrounits: floor,
}: Pick<RoleplaySettings, 'ttsCostPerKcharMicrounits' | 'ttsPriceFloorMicrounits'>): TtsCostFloor {
  if (!isPositive(cost)) return { kind: 'unknown' }
  return isPositive(floor) ? { kind: 'cost-floor', cost, floor } : { kind: 'cost-only', cost }
}

export interface WhitelistForm {
  /** In the order in which they were ticked; also models that are no longer offered. */
  readonly allowed: readonly string[]
  /** Empty for none. */
  readonly standard: string
  readonly blurbs: Readonly<Record<string, string>>
}

export const whitelistForm = (settings: RoleplaySettings): WhitelistForm => ({
  allowed: settings.allowedModels,
  standard: settings.defaultModel ?? '',
  blurbs: settings.modelBlurbs,
})

export const isStandardAllowed = ({ allowed, standard }: WhitelistForm): boolean =>
  allowed.length === 0 || standard === '' || allowed.includes(standard)

export const whitelistPatch = ({ allowed, standard, blurbs }: WhitelistForm): RoleplaySettingsPatch => ({
  allowedModels: [...allowed],
  defaultModel: standard || null,
  modelBlurbs: Object.fromEntries(allowed.map(id => [id, blurbs[id]?.trim() ?? ''])),
})

const USUAL_THRESHOLD = 3

export const fuseForm = ({ fuseStrikeThreshold, fuseCardThreshold }: Partial<RoleplaySettings>) => ({
  strikes: String(fuseStrikeThreshold ?? USUAL_THRESHOLD),
  cards: String(fuseCardThreshold ?? USUAL_THRESHOLD),
})

/** Null where a threshold is no whole number in its range. */
export function fusePatch({ strikes, cards }: ReturnType<typeof fuseForm>): RoleplaySettingsPatch | null {
  const fuseStrikeThreshold = wholeUpTo(10, strikes)
  const fuseCardThreshold = wholeUpTo(20, cards)
  return fuseStrikeThreshold && fuseCardThreshold ? { fuseStrikeThreshold, fuseCardThreshold } : null
}

function wholeUpTo(max: number, text: string): number | null {
  const value = /^\d+$/.test(text.trim()) ? Number(text) : 0
  return value >= 1 && value <= max ? value : null
}
