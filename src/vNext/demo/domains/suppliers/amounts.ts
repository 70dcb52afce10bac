import type { SupplierTopupPlan } from '../../../core/api/types'
import { refusal } from '../../engine/errors'
import { ceilDivMicros } from '../../shared/prices'

export const supplierInputError = (message: string) => refusal(400, 'INVALID_SUPPLIER_INPUT', message)

/** A figure from a form or a price list; null where there is none. */
export function optionalSafeInt(value: unknown, field: string): number | null {
  const text = String(value ?? '').trim()
  if (text === '') return null
  const figure = Number(text)
  if (!Number.isSafeInteger(figure) || figure < 0) throw supplierInputError(`${field} 必须是非负安全整数`)
  return figure
}

export function requiredSafeInt(value: unknown, field: string): number {
  const figure = optionalSafeInt(value, field)
  if (figure === null) throw supplierInputError(`${field} 为必填项`)
  return figure
}

/** `message` refuses a zero; what is no figure at all is refused by its field's name. */
export function positiveSafeInt(value: unknown, field: string, message: string): number {
  const figure = requiredSafeInt(value, field)
  if (figure === 0) throw supplierInputError(message)
  return figure
}

export interface PriceRatios {
  ratioBaseMicrounitsPerMillionTokens: number
  modelRatioMicros: number
  groupMultiplierMicros: number
  /** For output prices. */
  completionRatioMicros?: number
}

/** The price that a station's ratios stand for, in its credit. */
export const ratioPriceMicros = (ratios: PriceRatios): number =>
  ceilDivMicros({ ...ratios }, 'completionRatioMicros' in ratios ? 10n ** 18n : 10n ** 12n)

/** What an amount of station credit costs in yuan when it is bought with this plan. */
export function landedCostMicros(
  stationMicrounits: number | null,
  plan: Pick<SupplierTopupPlan, 'landedCnyMicrounits' | 'creditedStationMicrounits'> | null,
): number | null {
  if (stationMicrounits === null || !plan || plan.creditedStationMicrounits <= 0) return null
  const { landedCnyMicrounits, creditedStationMicrounits } = plan
  return ceilDivMicros({ stationMicrounits, landedCnyMicrounits }, BigInt(creditedStationMicrounits))
}
