import { fixed, groupDigits } from '../../shell/kit/format'

/** The texts that a formatted amount passes on its way up from 0, by the part of the way. Null for other texts. */
export function countUpTexts(text: string): ((progress: number) => string) | null {
  const [match, before = '', whole = '', decimals = '', after = ''] =
    /^(\D*)(\d[\d,]*)(?:\.(\d+))?(\D*)$/.exec(text) ?? []
  const target = Number(`${whole.replaceAll(',', '')}.${decimals}`)
  if (match === undefined || !Number.isFinite(target)) return null

  return progress => {
    if (progress >= 1) return text
    // By hand: the browser's own formats take a moment to start, and this is the only one on the page.
    const [units = '', fraction] = fixed(target * (1 - (1 - progress) ** 3), decimals.length).split('.')
    const amount = whole.includes(',') ? groupDigits(units) : units
    return `${before}${amount}${fraction ? `.${fraction}` : ''}${after}`
  }
}
