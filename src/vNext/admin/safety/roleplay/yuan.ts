import { dropTrailingZeros, fixed, MICROUNITS_PER_YUAN } from '../../../shell/kit/format'

/** An amount in yuan with no more decimals than it needs: "1.5", "10". */
export const shortYuan = (microunits: number, maxDecimals: number): string =>
  dropTrailingZeros(fixed(microunits / MICROUNITS_PER_YUAN, maxDecimals))
