import { disarmMarks } from './disarmMarks'
import { isMoneyOrName, isPriceLevel } from './dollarSigns'
import { fenceInlineSvg } from './inlineSvg'
import { closeLooseEnd } from './looseEnd'
import { splitOutsideCode } from './prepareMarkdown'
import { withSmallNumbers } from './smallNumbers'

const FULL_WIDTH_MARK = String.raw`\u2018-\u201d\u2026\u3000-\u303f\uff01-\uff0f\uff1a-\uff20\uff3b-\uff40\uff5b-\uff65`
/**
 * An address without brackets, and what has no space before it: a path ends at the punctuation of the sentence,
 * a host name at its first Chinese character.
 */
const BARE_ADDRESS = new RegExp(
  String.raw`(?<![\w<\["'=/.@-]|\]\()(?:https?://|(www\.))\w[\w-]*(?:\.[\w-]+)*(?::\d+)?(?:[/?#][^\s<>|${FULL_WIDTH_MARK}]*(?=[${FULL_WIDTH_MARK}])|(?=[)*~]*[${FULL_WIDTH_MARK}\p{Script=Han}]))`,
  'giu',
)

const GLUED_HEADING = /^( {0,3}#{2,6})(?=[^\s#])/gm
/** The parser would take the line for one more row. */
const LINE_BELOW_TABLE = /(\|[^\S\n]*\n)(?=[^\s|>][^|\n]*(?:\n|$))/g
const ITEM = String.raw`(?:[-*+]|\d{1,9}[.)]) `
/**
 * The parser would take a bold heading for one more line of the item above it, and the next number for one more
 * line of the text below the heading.
 */
const HEADING_BELOW_ITEM = new RegExp(
  String.raw`^( *${ITEM}.*\n)(\*\*[^*\n]+\*\*[:：]?[^\S\n]*)(\n|$)((?:(?! *${ITEM}).+\n)+(?=\d+[.)] ))?`,
  'gm',
)
const UNTIDY = /\$|<su[bp]>|`[^`|\n]*\||:\/\/|www\.|^ {0,3}##+[^\s#]|\|[^\S\n]*\n[^\s|]|\n\*\*/im

/** What models write and mean, in words that a parser made for English prose reads the same way. */
export function tidyAnswer(answer: string, isGrowing = false): string {
  const drawn = fenceInlineSvg(answer, isGrowing)
  const text = disarmMarks(isGrowing ? closeLooseEnd(drawn) : drawn)
  return UNTIDY.test(text) ? splitOutsideCode(text, tidyStretch) : text
}

const tidyStretch = (text: string, next?: string): string =>
  tidyDollarSigns(
    withSmallNumbers(text)
      .replace(GLUED_HEADING, '$1 ')
      .replace(LINE_BELOW_TABLE, '$1\n')
      // "**Run:** `a`" is no heading.
      .replace(HEADING_BELOW_ITEM, (lines, item, heading, end, text = '') =>
        end || !next ? `${item}\n${heading}${end}${end}${text && `${text}\n`}` : lines,
      )
      .replace(BARE_ADDRESS, (match: string, www) => {
        const address = withoutOuterMarks(match)
        const link = www ? `[${address}](<http://${address}>)` : `<${address}>`
        return link + match.slice(address.length)
      }),
  )

/** Of "**https://a.cn/b**，" and "(https://a.cn/b)。" without the marks that were opened before it. */
function withoutOuterMarks(address: string): string {
  let end = address.length
  let surplus = address.split(')').length - address.split('(').length
  while (/[*~]/.test(address.charAt(end - 1)) || (address[end - 1] === ')' && surplus-- > 0)) end--
  return address.slice(0, end)
}

/**
 * Models write dollar signs as they please. Amounts of money get theirs escaped, and a formula over several
 * lines gets its signs on lines of their own: the parser would take the rest of the answer for the formula.
 */
function tidyDollarSigns(text: string): string {
  let tidy = ''
  let position = 0
  for (;;) {
    const opening = nextSign(text, position)
    if (!opening) return tidy + text.slice(position)
    tidy += text.slice(position, opening.start)
    position = opening.end

    const sign = text.slice(opening.start, opening.end)
    const closing = closingSign(text, opening)
    const formula = closing && text.slice(opening.end, closing.start)
    if (!closing || formula === null) {
      // The parser might pair it with a disarmed one, or take all that follows for a formula.
      const isFormula = sign.length > 1 && !isProse(text.slice(opening.end))
      tidy += isFormula ? sign : '\\$'.repeat(sign.length)
    } else if (
      sign === '$'
        ? isMoneyOrName(text, opening.end, closing.start)
        : isPriceLevel(text, opening.start) || isBetweenPrices(formula)
    ) {
      tidy += '\\$'.repeat(sign.length)
    } else if (sign === '$$' && formula.includes('\n')) {
      const { before, indent } = lineStart(text, opening.start)
      const isAlone = before === indent || /^[\s>]*(?:[-*+]|\d+[.)])\s+$/.test(before)
      const after = /^[^\S\n]*(?:\n|$)/.test(text.slice(closing.end)) ? '' : `\n${indent}`
      tidy += `${isAlone ? '' : `\n${indent}`}$$${onOwnLines(formula, indent)}$$${after}`
      position = closing.end
    } else {
      // In a formula between single signs the parser takes "\\$" for the last one.
      const tex = sign === '$' ? formula.replace(/\\\$/g, '\\text{\\textdollar}') : formula
      tidy += sign + (isInTableRow(text, opening.start) ? withoutBars(tex) : tex) + sign
      position = closing.end
    }
  }
}

/** What stands between "Price: $$" on one line and on a later one: words, and nothing that formulas have. */
const isBetweenPrices = (text: string): boolean =>
  /\n(?:[^\S\n]|>)*[^\s>].*$/.test(text) && /\p{Script=Han}|\p{L}{3}/u.test(text) && !/[\\^_=]/.test(text)

/** Whether words or paragraphs follow, and not just the beginning of a formula that was broken off. */
const isProse = (text: string): boolean =>
  /\p{Script=Han}|\n[^\S\n]*\n\s*\S/u.test(text.replace(/\{[^{}]*\}/g, ''))

const isInTableRow = (text: string, position: number): boolean =>
  /^\s*\|(?:.*\W)?$/.test(text.slice(text.lastIndexOf('\n', position - 1) + 1, position))

/** In a table a bar ends the cell, also in the middle of "$P(A|B)$". Dollar signs beside blanks are none of a formula. */
const withoutBars = (formula: string): string =>
  /^\S(?:.*\S)?$/.test(formula) ? formula.replace(/\\?\|/g, '\\vert ') : formula

interface Sign {
  readonly start: number
  readonly end: number
}

/** The next run of dollar signs that no backslash disarms and no address holds: there a backslash would stay. */
function nextSign(text: string, from: number): Sign | null {
  const signs = /\\[\s\S]|(?:https?:\/\/|www\.)[^\s<>()|]*|(\$+)/gi
  signs.lastIndex = from
  for (let match = signs.exec(text); match; match = signs.exec(text)) {
    if (match[1]) return { start: match.index, end: signs.lastIndex }
  }
  return null
}

/** An inline formula ends with its paragraph, item or row, and may hold an amount: "$\$5 + \$6$". */
function closingSign(text: string, { start, end }: Sign): Sign | null {
  const ends =
    end - start === 1
      ? /\\[\s\S]|\$+|\n(?=[^\S\n]*(?:\n|[-*+|] |\d{1,9}[.)] ))|(?<![$\\])\n(?=[^\S\n]*\|)/g
      : /\$+/g
  ends.lastIndex = end
  for (let match = ends.exec(text); match; match = ends.exec(text)) {
    if (match[0].startsWith('\n')) return null
    if (match[0].length === end - start) return { start: match.index, end: ends.lastIndex }
  }
  return null
}

/** What stands before a place on its line, and the same line's quote marks and indentation for a further line. */
function lineStart(text: string, position: number): { before: string; indent: string } {
  const before = text.slice(text.lastIndexOf('\n', position - 1) + 1, position)
  const marker = /^[\s>]*(?:(?:[-*+]|\d+[.)])\s+)?/.exec(before)?.[0] ?? ''
  return { before, indent: marker.replace(/[^\s>]/g, ' ') }
}

function onOwnLines(formula: string, indent: string): string {
  const lines = formula.split('\n')
  // The signs make lines of their own, whether or not blanks stood beside them.
  if (lines[0]?.trim() === '') lines.shift()
  if (/^[\s>]*$/.test(lines.at(-1) ?? '')) lines.pop()
  const indented = lines.map(line => (line.startsWith(indent) ? line : indent + line.trimStart()))
  return ['', ...indented, indent].join('\n')
}
