import type { RechargeCodesInput } from '../../../core/api/types'
import { dayEndIso, parseMoney, yuanToMicrounits } from '../../../shell/kit/format'
import { toLocalDateString } from '../../shared/localDate'
import type { Checked } from '../../shared/useCheckedEditor'
import { type PriceMode, rechargeCodePriceRule } from './codePrice'

/** The texts of the form as they are typed. */
export interface NewCodesForm {
  readonly face: string
  readonly quantity: string
  /** The price field that was typed into last, and its text; the other one only shows what follows from it. */
  readonly priceMode: PriceMode
  readonly price: string
  readonly expiry: string
  /** A day was typed, but not to its end. */
  readonly isExpiryIncomplete: boolean
  readonly note: string
}

export const MAX_NOTE_LENGTH = 200
const MAX_QUANTITY = 1000
const MONTHS_VALID = 6

export const openNewCodesForm = (now: number = Date.now()): NewCodesForm => ({
  face: '50',
  quantity: '10',
  priceMode: 'paid',
  price: '',
  expiry: defaultExpiry(now),
  isExpiryIncomplete: false,
  note: '',
})

/** Half a year from now; a day that its month does not have becomes one of the next month. */
function defaultExpiry(now: number): string {
  const date = new Date(now)
  return toLocalDateString(date.setMonth(date.getMonth() + MONTHS_VALID))
}

/** What the form asks for, or the first thing that is wrong with it. */
export function readNewCodesForm(form: NewCodesForm): Checked<RechargeCodesInput, NewCodesForm> {
  const face = parseMoney(form.face)
  if (!face) return { fault: '请输入大于 0 的面额（元，最多两位小数）' }

  const quantity = /^\d+$/.test(form.quantity.trim()) ? Number(form.quantity) : 0
  if (quantity < 1 || quantity > MAX_QUANTITY) return { fault: '数量需为 1–1000 的整数' }

  if (!form.expiry && !form.isExpiryIncomplete) return { fault: '请选择有效期' }
  const expiresAt = form.isExpiryIncomplete ? null : dayEndIso(form.expiry)
  if (!expiresAt) return { fault: '「有效期至」日期格式不对（需 YYYY-MM-DD），请重新选择' }

  const ruling = rechargeCodePriceRule(face, form.priceMode, form.price)
  if (ruling.fault !== undefined) return ruling

  const note = form.note.trim()
  return {
    input: {
      amountMicrounits: yuanToMicrounits(face),
      quantity,
      expiresAt,
      ...(note && { note }),
      ...ruling.price,
    },
  }
}
