import { MICROUNITS_PER_YUAN, parseDecimal6, yuanToMicrounits } from '../../shell/kit/format'

// Forms hold money as people type it, in yuan; the backend counts in micro-units.

/** The amount that a field holds; null where it holds none, or more than can be counted exactly. */
export function microsFromText(text: string): number | null {
  const yuan = parseDecimal6(text)
  if (yuan === null) return null
  const micros = yuanToMicrounits(yuan)
  return Number.isSafeInteger(micros) ? micros : null
}

/** A stored amount as a field shows it. */
export const microsToText = (micros: number): string => String(micros / MICROUNITS_PER_YUAN)

/** A stored cost as a field shows it: 0 stands for none. */
export const costMicrosToText = (micros: number | null | undefined): string =>
  micros && micros > 0 ? microsToText(micros) : ''
