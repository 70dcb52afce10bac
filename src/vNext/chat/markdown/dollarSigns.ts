// What stands between two dollar signs, or behind a lone one, where no formula is meant.

/** In "5$ or 10$", "US$，" and "Cost ($)" the sign belongs to what stands before it, but not in "($|x|$)" or "$)()$". */
const SIGN_OF_WORD = /^\w\$[\s|/,.;:)，。；：、）]|[(（]\$[/,;:)，。；：、）]|\$[)）](?![$(])/

/**
 * "$5 到 $10" and "$HOME 和 $PATH" are no formulas, "$5\text{ 元}$" is one.
 * @param start where the text between the signs begins
 */
export function isMoneyOrName(text: string, start: number, end: number): boolean {
  if (SIGN_OF_WORD.test(text.slice(Math.max(0, start - 2), start + 2))) return true
  const formula = text.slice(start, end)
  // "H$_2$O", "25$^\circ$C", "$\triangle$ABC"
  if (/^(?:-?[\d.]*(?:[_^](?:\w|\{[^{}]*\}|\\[a-z]+))+|\\[a-z].*\S)$/i.test(formula)) return false
  // With a blank, a comma or an opening mark before it and a letter behind it, the second sign opens a formula.
  if (/\$[\dA-Z_{]|[\s,，。；：、(（*]\$(?:[a-z\\]|[-.]\d)/.test(text.slice(end - 1, end + 3))) return true
  if (!/[\\^=_]/.test(formula) && isProse(formula)) return true
  const hasWords = /\p{Script=Han}/u.test(formula.replace(/\{[^{}]*\}/g, ''))
  return hasWords && (/^\d/.test(formula) || (/^\s|\s$/.test(formula) && !/[\\^=]/.test(formula)))
}

/** "$5 and $(n)$ more", "$5 | $-3$" and "20 $ et de 30 $", but neither "$2x $" nor "$AB CD$". */
const isProse = (text: string): boolean =>
  /^\s/.test(text) === /\s$/.test(text)
    ? /^\s/.test(text) && /\p{L}{2} \p{L}{2}/u.test(text)
    : /\s\p{L}{2,}\s|^\d.*(?:\s[-+|]|[,.;:])\s$/u.test(text)

/** "Cheap ($$) or not (French, $$$)", but not the end of "$$Cu($$Ⅱ$$)$$"; and signs alone in the cell of a table. */
const PRICE_LEVEL = /\$+[)）](?!\$\$)|(?<=\|[^\S\n]+)\$+[^\S\n]+\|(?!\S)/y

export function isPriceLevel(text: string, start: number): boolean {
  PRICE_LEVEL.lastIndex = start
  return PRICE_LEVEL.test(text)
}
