import type { RoleplaySettings, RoleplaySettingsPatch } from '../../../../core/api/types'
import type { SharedFields } from '../../../../shell/kit/data/mergeChanges'
import type { Checked } from '../../../shared/useCheckedEditor'
import { microsFromText, microsToText } from '../../../shared/yuanText'

type CheckedSettings<Form> = Checked<RoleplaySettingsPatch, Form>

export interface VoicePriceForm {
  readonly price: string
  /** The low price that somebody has said yes to; another one is asked about again. */
  readonly confirmed: string
}

export const voicePriceForm = ({ ttsPricePerKcharMicrounits }: RoleplaySettings): VoicePriceForm => ({
  price: microsToText(ttsPricePerKcharMicrounits),
  confirmed: '',
})

export const VOICE_PRICE_FIELDS: SharedFields<VoicePriceForm> = {
  price: { label: '售价（元/千字）', meaning: microsFromText, show: price => `¥${price}` },
  confirmed: { label: '' },
}

export function checkVoicePrice({ price }: VoicePriceForm): CheckedSettings<VoicePriceForm> {
  const ttsPricePerKcharMicrounits = microsFromText(price)
  return ttsPricePerKcharMicrounits === null
    ? { fault: '「售价（元/千字）」只能填非负数字，最多 6 位小数' }
    : { input: { ttsPricePerKcharMicrounits } }
}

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

const USUAL_THRESHOLD = 3

export interface FuseForm {
  readonly strikes: string
  readonly cards: string
}

export const fuseForm = ({
  fuseStrikeThreshold = USUAL_THRESHOLD,
  fuseCardThreshold = USUAL_THRESHOLD,
}: Partial<RoleplaySettings>): FuseForm => ({
  strikes: String(fuseStrikeThreshold),
  cards: String(fuseCardThreshold),
})

export const FUSE_FIELDS: SharedFields<FuseForm> = {
  strikes: { label: '会话冻结阈值（连击 1-10）', meaning: text => text.trim() },
  cards: { label: '卡下架阈值（24h 会话数 1-20）', meaning: text => text.trim() },
}

export function checkFuse({ strikes, cards }: FuseForm): CheckedSettings<FuseForm> {
  const fuseStrikeThreshold = wholeUpTo(10, strikes)
  const fuseCardThreshold = wholeUpTo(20, cards)
  return fuseStrikeThreshold && fuseCardThreshold
    ? { input: { fuseStrikeThreshold, fuseCardThreshold } }
    : { fault: '阈值超出范围：连击 1-10，会话数 1-20' }
}

function wholeUpTo(max: number, text: string): number | null {
  const value = /^\d+$/.test(text.trim()) ? Number(text) : 0
  return value >= 1 && value <= max ? value : null
}
