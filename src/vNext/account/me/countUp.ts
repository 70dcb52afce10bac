/** The texts that a formatted amount passes on its way up from 0, by the part of the way. Null for other texts. */
export function countUpTexts(text: string): ((progress: number) => string) | null {
  const [match, before = '', whole = '', decimals = '', after = ''] =
    /^(\D*)(\d[\d,]*)(?:\.(\d+))?(\D*)$/.exec(text) ?? []
  const target = Number(`${whole.replaceAll(',', '')}.${decimals}`)
  if (match === undefined || !Number.isFinite(target)) return null

  const format = new Intl.NumberFormat('en-US', {
    minimumFractionDigits: decimals.length,
    maximumFractionDigits: decimals.length,
    useGrouping: whole.includes(','),
  })
  return progress => {
    if (progress >= 1) return text
    const value = target * (1 - (1 - progress) ** 3)
    return `${before}${format.format(value)}${after}`
  }
}
