/** Text that an office file can hold: a control character or half an emoji makes the whole file unreadable. */
export function printableText(text: string): string {
  return text
    .replace(/\r\n?/g, '\n')
    .replace(/[\p{Cc}\p{Cs}\ufffe\uffff]/gu, character => (/[\t\n]/.test(character) ? character : ''))
}
