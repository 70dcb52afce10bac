/** The signs of fonts that hold no letters, each row from its place there on. */
const SIGNS: Readonly<Record<string, Readonly<Record<string, string>>>> = {
  Symbol: {
    '0x20': ' !∀#∃%&∋()∗+,−./0123456789:;<=>?≅ΑΒΧΔΕΦΓΗΙϑΚΛΜΝΟΠΘΡΣΤΥςΩΞΨΖ[∴]⊥_',
    '0x60': '‾αβχδεφγηιϕκλμνοπθρστυϖωξψζ{|}∼',
    '0xa1': 'ϒ′≤⁄∞ƒ♣♦♥♠↔←↑→↓°±″≥×∝∂•÷≠≡≈…',
    '0xc4': '⊗⊕∅∩∪⊃⊇⊄⊂⊆∈∉∠∇®©™∏√⋅¬∧∨⇔⇐⇑⇒⇓',
    '0xe5': '∑',
    '0xf2': '∫',
  },
  // Mostly the boxes of forms.
  Wingdings: { '0x6e': '■□', '0x9f': '•', '0xa8': '□', '0xdf': '←→', '0xfb': '✗✓☒☑' },
  'Wingdings 2': { '0x2a': '□', '0x4f': '✗✓☒☑☒', '0xa3': '□' },
}

/** The sign at a place in a font. Other fonts keep to Unicode. */
export function fontSign(font: string, place: string): string {
  const code = Number.parseInt(place, 16)
  const rows = SIGNS[font]
  if (!rows) return String.fromCodePoint(code)
  // "F0B1" and "00B1" are the same place.
  return Object.entries(rows)
    .map(([first, signs]) => signs[(code & 0xff) - Number(first)] ?? '')
    .join('')
}
