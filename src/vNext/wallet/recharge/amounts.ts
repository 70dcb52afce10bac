import type { RechargeOrderCreated, RechargePackage } from '../../core/api/types'
import { fixed, MICROUNITS_PER_YUAN } from '../../shell/kit/format'

const PLAIN_DECIMAL = /^\d+(?:\.\d+)?$/

export const microToYuan2dp = (microunits: number): string => fixed(microunits / MICROUNITS_PER_YUAN, 2)

/** The amount of an order answer with two decimals, or null when it is no amount of at most six decimals. */
export function decimalTo2dp(text: string | null): string | null {
  const trimmed = text?.trim() ?? ''
  return /^\d+(?:\.\d{1,6})?$/.test(trimmed) ? fixed(Number(trimmed), 2) : null
}

/** What is paid, without empty decimals: "¥30", "¥30.50". */
export function formatPaidYuan(text: string): string {
  const trimmed = text.trim()
  return PLAIN_DECIMAL.test(trimmed) ? `¥${trimmed.replace(/\.0+$/, '')}` : trimmed
}

/** What is credited, always with two decimals: "¥33.00". */
export function formatCreditYuan(text: string): string {
  const trimmed = text.trim()
  return PLAIN_DECIMAL.test(trimmed) ? `¥${fixed(Number(trimmed), 2)}` : trimmed
}

export const PRICE_CHANGED_NOTICE =
  '这一档的价格已经变了：本单实付 {now}、到账 {credit}，而你点的时候这一档显示的是实付 {before}、到账 {creditBefore}。收银台按 {now} 收款、按 {credit} 到账；不想按新价支付就点「我不充了」，刷新页面后重新下单。'

export interface PriceChange {
  readonly template: string
  readonly params: Readonly<Record<'now' | 'credit' | 'before' | 'creditBefore', string>>
}

export interface OrderPrice {
  readonly paidLabel: string
  readonly creditLabel: string
  readonly priceChange: PriceChange | null
}

/** What a new order really costs and credits, and whether that differs from the package the user chose. */
export function checkPriceChange(
  created: Pick<RechargeOrderCreated, 'paidAmount' | 'creditAmount'>,
  chosen: RechargePackage,
): OrderPrice {
  const paid = decimalTo2dp(created.paidAmount)
  const credit = decimalTo2dp(created.creditAmount)
  const paidLabel = paid === null ? chosen.displayPaid : formatPaidYuan(paid)
  const creditLabel = credit === null ? chosen.displayCredit : formatCreditYuan(credit)
  const changed =
    (paid !== null && paid !== microToYuan2dp(chosen.paidAmountMicrounits)) ||
    (credit !== null && credit !== microToYuan2dp(chosen.creditAmountMicrounits))
  const params = {
    now: paidLabel,
    credit: creditLabel,
    before: chosen.displayPaid,
    creditBefore: chosen.displayCredit,
  }
  return { paidLabel, creditLabel, priceChange: changed ? { template: PRICE_CHANGED_NOTICE, params } : null }
}
