// What stands between two dollar signs, or behind a lone one, where no formula is meant.

/** "$5 到 $10" and "$HOME 和 $PATH" are no formulas, "$5\text{ 元}$" is one. */
export function isMoneyOrName(formula: string, next: string | undefined): boolean {
  // With a blank before it and a letter behind it, the second sign opens a formula of its own.
  if (next !== undefined && /(?:[\dA-Z_{]|\s[a-z\\])$/.test(formula.slice(-1) + next)) return true
  if (!/[\\^=_]/.test(formula) && isProse(formula)) return true
  const hasWords = /\p{Script=Han}/u.test(formula.replace(/\{[^{}]*\}/g, ''))
  return hasWords && (/^\d/.test(formula) || (/\s$/.test(formula) && !/[\\^=]/.test(formula)))
}

/** "$5 for $n$ people" and "20 $ et de 30 $", but neither "$x $" nor "$AB CD$". */
const isProse = (text: string): boolean =>
  /^\s/.test(text) === /\s$/.test(text)
    ? /^\s|\d/.test(text) && /\p{L}{2} \p{L}{2}/u.test(text)
    : /\d|\p{L}{2}/u.test(text)

/** "Cheap ($$) or not ($$$)": the signs stand alone in their parentheses. */
export const isPriceLevel = (formula: string): boolean => /^[)）]/.test(formula)
