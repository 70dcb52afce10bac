const EQUATION = '<m:oMath'
const EQUATION_END = '</m:oMath>'

/** The equations of an office file as LaTeX, which models read best, each in a text element of this name. */
export function equationsAsText(xml: string, textTag: string): string {
  const parts = xml.split(EQUATION_END)
  const rest = parts.pop() ?? ''
  const written = parts.map(part => {
    const start = part.lastIndexOf(EQUATION)
    if (start < 0) return part
    const latex = equationLatex(part.slice(start))
    return `${part.slice(0, start)}<${textTag}>${latex && `$${latex}$`}</${textTag}>`
  })
  return written.join('') + rest
}

interface Element {
  readonly tag: string
  readonly parts: { readonly tag: string; readonly latex: string }[]
  /** The characters that its properties name: an operator, an accent, brackets. */
  readonly signs: Record<string, string>
}

/** All parts of this name, one after the other. */
type PartOf = (tag: string, separator?: string) => string

// The text stays escaped, and so do the signs added here.
const FORMS: Readonly<Record<string, (part: PartOf, signs: Element['signs']) => string>> = {
  f: part => `\\frac{${part('num')}}{${part('den')}}`,
  sSup: part => `${part('e')}^{${part('sup')}}`,
  sSub: part => `${part('e')}_{${part('sub')}}`,
  sSubSup: part => `${part('e')}_{${part('sub')}}^{${part('sup')}}`,
  rad: part => `\\sqrt${part('deg') && `[${part('deg')}]`}{${part('e')}}`,
  nary: (part, { chr = '∫' }) => `${chr}_{${part('sub')}}^{${part('sup')}} ${part('e')}`,
  limLow: part => `${part('e')}_{${part('lim')}}`,
  limUpp: part => `${part('e')}^{${part('lim')}}`,
  func: part => `${part('fName')} ${part('e')}`,
  acc: (part, { chr = '\u0302' }) => part('e') + chr,
  d: (part, { begChr = '(', endChr = ')' }) => begChr + part('e', ', ') + endChr,
  mr: part => part('e', ' &amp; '),
  m: part => `\\begin{matrix}${part('mr', ' \\\\ ')}\\end{matrix}`,
  eqArr: part => part('e', ' \\\\ '),
}

const TOKENS =
  /<m:t(?:\s[^<>]*)?>([^<]*)<\/m:t>|<m:(chr|begChr|endChr)\s+m:val="([^"]*)"\s*\/>|<(\/?)m:(\w+)(?:\s[^<>]*[^<>/])?>/g

function equationLatex(xml: string): string {
  const root: Element = { tag: 'root', parts: [], signs: {} }
  const open = [root]
  for (const [, text, sign, value = '', closing, tag = ''] of xml.matchAll(TOKENS)) {
    const element = open.at(-1) ?? root
    if (text !== undefined) element.parts.push({ tag: 't', latex: text })
    // Signs stand in the properties of the element that they belong to.
    else if (sign) (open.at(-2) ?? root).signs[sign] = value
    else if (!closing) open.push({ tag, parts: [], signs: {} })
    else if (open.length > 1) {
      open.pop()
      open.at(-1)?.parts.push({ tag, latex: latexOf(element) })
    }
  }
  return open.map(latexOf).join('')
}

function latexOf({ tag, parts, signs }: Element): string {
  const part: PartOf = (name, separator = '') =>
    parts
      .filter(child => child.tag === name)
      .map(child => child.latex)
      .join(separator)
  const form = Object.hasOwn(FORMS, tag) ? FORMS[tag] : undefined
  return form ? form(part, signs) : parts.map(child => child.latex).join('')
}
