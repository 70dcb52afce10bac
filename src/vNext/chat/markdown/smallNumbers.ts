const SMALL_NUMBER = /<(sub|sup)>([\d+−-]+)<\/\1>/g
const SMALL_SIGNS = { sub: '₀₁₂₃₄₅₆₇₈₉₊₋₋', sup: '⁰¹²³⁴⁵⁶⁷⁸⁹⁺⁻⁻' }

/** "H<sub>2</sub>O", "10<sup>5</sup>" */
export const withSmallNumbers = (text: string): string =>
  text.replace(SMALL_NUMBER, (_, place: 'sub' | 'sup', number: string) =>
    number.replace(/./g, sign => SMALL_SIGNS[place].charAt('0123456789+-−'.indexOf(sign))),
  )
