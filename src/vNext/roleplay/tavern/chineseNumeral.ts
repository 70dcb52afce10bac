const DIGITS = '零一二三四五六七八九十'

/** 三十五 for 35; from 100 on the digits stay as they are. */
export function chineseNumeral(n: number): string {
  if (n <= 10) return DIGITS.charAt(Math.max(0, n))
  if (n >= 100) return String(n)
  const [tens, units] = [Math.floor(n / 10), n % 10]
  return `${tens > 1 ? DIGITS.charAt(tens) : ''}${DIGITS.charAt(10)}${units > 0 ? DIGITS.charAt(units) : ''}`
}
