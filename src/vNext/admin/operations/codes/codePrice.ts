import type { RechargeCodesInput } from '../../../core/api/types'
import { fixed, parseMoney, yuanToMicrounits } from '../../../shell/kit/format'

/** What a buyer pays is said as an amount, or as credited over paid. */
export type PriceMode = 'paid' | 'multiplier'

type CodePrice = Pick<RechargeCodesInput, 'paidAmountMicrounits' | 'bonusMultiplier'>

export type PriceRuling =
  /** Empty where the codes sell at their face value. */
  | { readonly price: CodePrice; readonly fault?: undefined }
  /** A text key. */
  | { readonly fault: string }

const MAX_MULTIPLIER = 10

/** Reads the one price field that counts. */
export function rechargeCodePriceRule(faceYuan: number, mode: PriceMode, text: string): PriceRuling {
  const trimmed = text.trim()
  if (!trimmed) return { price: {} }
  return mode === 'paid' ? paidRule(faceYuan, trimmed) : multiplierRule(trimmed)
}

function paidRule(faceYuan: number, text: string): PriceRuling {
  const paid = parseMoney(text)
  if (!paid) return { fault: '每码实付需为大于 0 的金额（元，最多两位小数）' }
  if (paid > faceYuan) return { fault: '每码实付不能高于面额（高于面额等于倒贴）' }
  return { price: { paidAmountMicrounits: yuanToMicrounits(paid) } }
}

function multiplierRule(text: string): PriceRuling {
  if (!/^\d+(\.\d{1,4})?$/.test(text)) return { fault: '赠送倍率需为数字（最多四位小数）' }
  const bonusMultiplier = Number(text)
  if (bonusMultiplier < 1 || bonusMultiplier > MAX_MULTIPLIER) {
    return { fault: '赠送倍率需在 1 到 10 之间（1 = 不赠送）' }
  }
  return { price: { bonusMultiplier } }
}

/** What the other price field shows, given the text typed into the one of `mode`: for the eye, never sent. */
export function derivePriceField(faceText: string, mode: PriceMode, text: string): string {
  const face = parseMoney(faceText)
  const typed = mode === 'paid' ? parseMoney(text) : Number(text)
  if (!face || !typed || !(typed > 0)) return ''
  return mode === 'paid' ? multiplierFromPaid(face, typed) : paidFromMultiplier(face, typed)
}

const multiplierFromPaid = (face: number, paid: number): string =>
  String(Math.round((face / paid) * 10_000) / 10_000)

const paidFromMultiplier = (face: number, multiplier: number): string => fixed(face / multiplier, 2)
