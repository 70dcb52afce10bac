interface FilledText {
  readonly shape: RegExp
  readonly translation: string
}

const PLACE = /\{(\w+)\}/g
const SPECIAL = /[$()*+.?[\\\]^|]/g

/** The texts with places for values, ready to be found with their values in them. */
export const filledTextsOf = (texts: Readonly<Record<string, string>>): readonly FilledText[] =>
  Object.entries(texts)
    .filter(([key]) => key.search(PLACE) >= 0)
    .map(([key, translation]) => ({
      shape: new RegExp(`^${key.replace(SPECIAL, '\\$&').replace(PLACE, '(?<$1>.+)')}$`),
      translation,
    }))

const QUOTABLE_PLACE = /(“?)\{(\w+)\}/g

/** The values may be words of the backend's own as well. What it quotes are the user's, who looks for them in a text. */
export function translateFilled(
  text: string,
  known: readonly FilledText[],
  translateValue: (value: string) => string,
): string | undefined {
  for (const { shape, translation } of known) {
    const values = shape.exec(text)?.groups
    if (!values) continue
    return translation.replace(QUOTABLE_PLACE, (place, quote, name) => {
      const value = values[name]
      if (value === undefined) return place
      return quote + (quote ? value : translateValue(value))
    })
  }
  return undefined
}
