import { isMoneyOrName, isPriceLevel } from '../markdown/dollarSigns'
import { withSmallNumbers } from '../markdown/smallNumbers'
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
    /(?<sign>\${1,2})(?<dollars>(?:\\\$|[^$\n])+)\k<sign>/,
    /\\[([](?<formula>.+?)\\[)\]]/,
    /\\(?<escaped>[!-/:-@[-`{-~])/,
    /(?<lineBreak><br\s*\/?>)/,
    /<su[bp]>[\d+−-]+<\/su[bp]>/,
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
    const math = formula ?? dollars
    plain += text.slice(end, match.index)
    end = forms.lastIndex
    if (
      sign &&
      (sign === '$' ? isMoneyOrName(text, match.index + 1, end - 1) : isPriceLevel(text, match.index))
    ) {
      // The second dollar sign begins the next amount, or a formula.
      end = match.index + sign.length
      forms.lastIndex = end
      plain += sign
    } else if (style) add(...restyled(styled[style] ?? '', style))
    else if (code !== undefined) add({ text: code, code: true })
    else if (label !== undefined && href !== undefined) add({ text: inlinePlainText(label), href })
    else if (math !== undefined) add({ text: latexToText(math), latex: math })
    else plain += lineBreak ? '\n' : (escaped ?? withSmallNumbers(match[0]))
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
