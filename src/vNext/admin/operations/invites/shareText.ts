interface ShareTextValues {
  readonly code: string
  readonly link: string
  /** In yuan, without a sign. */
  readonly bonus: string
  readonly isBonusOn: boolean
}

/** The operator's template as users copy it. Lines about the bonus are left out while there is none. */
export function renderShareText(template: string, values: ShareTextValues): string {
  const { code, link, bonus, isBonusOn } = values
  return template
    .split('\n')
    .filter(line => isBonusOn || !line.includes('{bonus}'))
    .map(line => line.replaceAll('{code}', () => code))
    .map(line => line.replaceAll('{link}', () => link))
    .map(line => line.replaceAll('{bonus}', () => bonus))
    .join('\n')
    .trim()
}
