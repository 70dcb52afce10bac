import type { UpstreamBalanceCurrency } from '../../../core/api/types'
import { translate } from '../../../core/i18n/translate'
import { formatMoney } from '../../../shell/kit/format'

const SYMBOLS = { CNY: '¥', USD: '$', UNIT: '' } as const satisfies Record<UpstreamBalanceCurrency, string>

/** The figure, and the unit that stands behind it where it has no sign. */
export function upstreamAmountParts(
  microunits: number | null | undefined,
  currency: UpstreamBalanceCurrency,
): readonly [figure: string, unit?: string] {
  if (microunits == null || !Number.isFinite(microunits)) return [translate('未知')]
  const figure = formatMoney(microunits, { symbol: SYMBOLS[currency], maxFrac: 4 })
  return currency === 'UNIT' ? [figure, translate('站内单位')] : [figure]
}

export const formatUpstreamAmount = (...amount: Parameters<typeof upstreamAmountParts>): string =>
  upstreamAmountParts(...amount).join(' ')
