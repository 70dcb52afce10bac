import { latexToText } from './latexToText'

export type InlineStyle = 'bold' | 'italics' | 'code' | 'strike'

/** A piece of a line with at most one style, a link or a formula. */
export interface InlineRun {
  readonly text: string
  readonly bold?: true
  readonly italics?: true
  readonly code?: true
  readonly strike?: true
  readonly href?: string
  /** The source of a formula; its text is for files without equations. */
  readonly latex?: string
}

// The order decides between forms that begin at the same place. Asterisks beside blanks or before a figure are
// arithmetic: "3 * 4 * 5", "x**2 + y**2".
const INLINE_FORMS = new RegExp(
  [
    /(?<!\d(?=\*+\d))(?<stars>\*{2,3})(?=\S)(?<bold>[^*]*[^*\s])\k<stars>(?!(?<=\w\*+)\d)/,
    /(?<![\w)\]*])\*(?=\S)(?<italics>[^*]*[^*\s])\*/,
    /`(?<code>[^`]+)`/,
    /~~(?<strike>[^~]+)~~/,
    /!?\[(?<label>[^\]]+)\]\((?<href>https?:\/\/(?:[^()\s]|\([^()\s]*\))+)\)/,
    /(?<sign>\${1,2})(?<dollars>[^$\n]+)\k<sign>/,
    /\\[([](?<formula>.+?)\\[)\]]/,
    /\\(?<escaped>[!-/:-@[-`{-~])/,
    /(?<lineBreak><br\s*\/?>)/,
  ]
    .map(({ source }) => source)
    .join('|'),
  'g',
)

const INLINE_STYLES = ['bold', 'italics', 'strike'] as const satisfies readonly InlineStyle[]

export function parseInline(text: string): InlineRun[] {
  const runs: InlineRun[] = []
  let plain = ''
  const add = (...added: InlineRun[]) => {
    if (plain) runs.push({ text: plain })
    plain = ''
    runs.push(...added)
  }

  const forms = new RegExp(INLINE_FORMS)
  let end = 0
  for (let match = forms.exec(text); match; match = forms.exec(text)) {
    const { code, label, href, sign, dollars, formula, escaped, lineBreak, ...styled } = match.groups ?? {}
    const style = INLINE_STYLES.find(name => styled[name] !== undefined)
    const isMath = sign === '$$' || isFormula(dollars ?? '', text[forms.lastIndex])
    const math = formula ?? (isMath ? dollars : undefined)
    plain += text.slice(end, match.index)
    end = forms.lastIndex
    if (dollars !== undefined && sign === '$' && isMoney(dollars, text[end])) {
      // The second dollar sign begins the next amount, or a formula.
      end -= 1
      forms.lastIndex = end
      plain += text.slice(match.index, end)
    } else if (style) add(...restyled(styled[style] ?? '', style))
    else if (code !== undefined) add({ text: code, code: true })
    else if (label !== undefined && href !== undefined) add({ text: inlinePlainText(label), href })
    else if (math !== undefined) add({ text: latexToText(math), latex: math })
    else plain += lineBreak ? '\n' : (escaped ?? match[0])
  }
  plain += text.slice(end)
  if (plain) runs.push({ text: plain })
  return runs
}

/** Code, links and formulas inside a bold text keep their own look. */
function restyled(text: string, style: InlineStyle): InlineRun[] {
  return parseInline(text).map(run => (Object.keys(run).length > 1 ? run : { text: run.text, [style]: true }))
}

/** What a line shows where links can be pressed. */
export const inlineLabel = (text: string): string =>
  parseInline(text)
    .map(run => run.text)
    .join('')

/** What a line says without its markup; a link keeps its address. */
export function inlinePlainText(text: string): string {
  return parseInline(text)
    .map(run => (run.href ? `${run.text}（${run.href}）` : run.text))
    .join('')
}

/** Commands, signs, a number, or letters that touch both dollar signs; "$HOME/$USER" is none. */
const isFormula = (text: string, next: string | undefined): boolean =>
  /\\[a-z%]|[=^_]/i.test(text) ||
  (/^(?:[a-z(|](.*\S)?|[-+]?\d\S*)$/i.test(text) && !/\p{Script=Han}/u.test(text) && !/\w/.test(next ?? ''))

/** "$5 = 36 元，$10 = 72 元" holds prices, no formula. */
const isMoney = (text: string, next: string | undefined): boolean =>
  /^\d/.test(text) && (/\p{Script=Han}/u.test(text) || /\d/.test(next ?? ''))
