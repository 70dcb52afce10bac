import { type CodeReading, createCodeReader, type Stretch } from './codeReader'
import { isMoneyOrName, isPriceLevel } from './dollarSigns'

/** Marks that mean nothing yet, or something else: a dash below a line of text would make it a heading. */
const LONE_MARK =
  /^[\s>|]*(?:(?:[-*+]|\d+[.)])\s+)?(?:-+|!|\[[ x]?\]?|=+|\*+|_+|\+|~+|#{1,6}|`+|\||\d{1,3}[.)]?)\s*$/
const OPEN_ADDRESS = /(!?)\[([^[\]]*)\]\([^()\s]*(?:\([^()\s]*(?:\)[^()\s]*)?)?$/
/** A citation, a link or a footnote. */
const OPEN_BRACKET = /\[\^?\d{0,3}$/
/** A drawing, the end of a line, or a small number. */
const OPEN_TAG = /<(?:s(?:vg?)?|br? ?\/?|su[bp]?(?:>[\d+−-]*(?:<[/subp]*)?)?)?$/i
const OPEN_IMAGE = /!\[[^[\]]*\]?$/
const PAIRED_MARK = /`+|(?<!\d(?=\*+\d))(?:(?:\*\*+|~~)(?!\s)|(?<=\S)(?:\*\*+|~~))|(?<!\*)\*(?!\*)/g
/** Stars around an action, but none that multiplies, and none before a note below a text: nobody closes that. */
const EMPHASIS = /(?<![\p{L}\p{N}*)\]}])\*(?=[\p{L}\p{N}“「（])(?!注|备注|说明|以上|数据)/uy
/** What follows the bold words tells whether they are a heading or belong to the item above them. */
const BOLD_BELOW_ITEM = /^ *(?:[-*+]|\d{1,9}[.)]) .*\n\*\*[^*\n]{1,80}\*\*[:：]?[^\S\n]*$/
/** A formula without marks gets them with its end, and waits from the first letters of "\begin{align}" on. */
const OPEN_BARE_FORMULA = /^[ \t>]*\\b(?:[egin]*$|egin\{(?:[a-z]*\*?$|(?:equation|align|gather)\*?\}))/
const FORMULA_MARK = /\\[\s\S]?|\$+/g
/** What goes on for longer is no formula on its way, but a mark that nobody will close. */
const LONGEST_WAIT = 80
/** What formulas alone have. */
const TEX = /\\(?:[a-z]|$)|\^|_\{/i
/** "$x$" or "$ f(n) = 2 $", but no "$5 = $". */
const WHOLE_FORMULA = /\$( ?)(?:[a-z]|(?=\\|[(a-z][^$\n]*[\\^_=])[^$\n]*[^\s$])\1\$/i
const WORD = /\s[a-z]{2}/

const readCode = createCodeReader()

/**
 * An answer that is still being written, its end as it will look once complete: bold words are bold from their
 * first letter, and no mark, address or formula source flashes up before its end arrives.
 */
export function closeLooseEnd(text: string): string {
  const { openFence, openSpan, code, crowded } = readCode(text)
  if (crowded.at(-1)?.end === text.length) return text
  if (openFence) return closeCodeBlock(text, openFence)
  const hidden = openSpan === null ? code : [...code, { start: openSpan, end: text.length }]
  return closeLastLine(withoutOpenFormula(text, hidden))
}

/** A code block begins with its first whole line, and the marks that will end it are none of its code. */
function closeCodeBlock(text: string, { start, mark }: NonNullable<CodeReading['openFence']>): string {
  const lastLine = text.lastIndexOf('\n') + 1
  if (lastLine <= start) return text.slice(0, start)
  const [, marks] = /^[\s>]*([`~]+)$/.exec(text.slice(lastLine)) ?? []
  return marks && mark.startsWith(marks) ? text.slice(0, lastLine) : text
}

function withoutOpenFormula(text: string, code: readonly Stretch[]): string {
  const from = text.lastIndexOf('\n\n') + 1
  const codeHere = code.filter(({ end }) => end > from)
  const marks = Array.from(text.slice(from).matchAll(FORMULA_MARK), match => ({
    sign: match[0],
    at: from + match.index,
  })).filter(({ at }) => !codeHere.some(({ start, end }) => start <= at && at < end))

  for (let index = 0; index < marks.length; index++) {
    const { sign, at } = marks[index] ?? { sign: '', at: 0 }
    // The first half of a mark.
    if (sign === '\\') return text.slice(0, at)
    if (sign === '\\b' && OPEN_BARE_FORMULA.test(text.slice(startOfLine(text, at)))) return text.slice(0, at)
    const closing = CLOSING_MARKS.get(sign)
    if (!closing) continue
    const end = marks.findIndex((mark, place) => place > index && mark.sign === closing)
    const next = marks[end]
    if (!next) {
      if (opensFormula(text, at, sign)) return text.slice(0, at)
      continue
    }
    if (sign === '$' && isMoneyOrName(text, at + 1, next.at)) continue
    // The last sign of all may close this formula or open the next one.
    const isLast = next.at + closing.length === text.length
    if (isLast && !closesFormula(text, at, next.at, sign)) return text.slice(0, next.at)
    index = end
  }
  return text
}

const CLOSING_MARKS: ReadonlyMap<string, string> = new Map([
  ['$', '$'],
  ['$$', '$$'],
  ['\\(', '\\)'],
  ['\\[', '\\]'],
])

/** Whether a mark without its counterpart begins a formula, and no price, no name of a variable and no prose. */
function opensFormula(text: string, at: number, sign: string): boolean {
  // A backslash behind a blank or a comma may begin the next formula.
  const rest = text.slice(at + sign.length).replace(/(?<=[\s，；：、（])\\$/, '')
  if (rest === '') return true
  if (isPriceLevel(text, at)) return false
  const isDisplayed = sign === '$$' || sign === '\\['
  const isAlone = /^[\s>]*$/.test(text.slice(startOfLine(text, at), at))
  const hasOwnLines = rest.startsWith('\n') ? isDisplayed || isAlone : isDisplayed && isAlone
  if (!hasOwnLines && (rest.includes('\n') || (rest.length > LONGEST_WAIT && !TEX.test(rest)))) return false
  // Words may stand in braces: "\text{元}".
  const formula = rest.replace(/\{[^{}]*(?:\}|$)/g, '')
  if (/\p{Script=Han}|(?:^|\s)[a-z]{2,}[.,]? [a-z]{2,}[\s.,]/iu.test(formula)) return false
  if (sign !== '$') return true
  // The formula is the next one: "$500 and \(x^2".
  if (/(?<!\\)\\[([]/.test(rest)) return false
  if (TEX.test(rest)) return true
  if (/^[A-Z][A-Z\d]+_[A-Z]/.test(rest)) return false
  const isPrice = /^\s*\d[\d.,\s]*[^\d.,\s]/.test(rest)
  const hasWords = WORD.test(rest)
  if (isPrice && hasWords) return false
  if (!isPrice && !hasWords) return true
  // In an answer with formulas "$2 n" is one more.
  return (hasWords && /^\S.*[_=]/.test(rest)) || WHOLE_FORMULA.test(text.slice(0, at))
}

/** The last sign of all closes "$2x$", and opens the next formula in "$5 + $". */
function closesFormula(text: string, at: number, end: number, sign: string): boolean {
  const formula = text.slice(at + sign.length, end)
  if (sign === '$' && /^\d.*[\s(（,，、；]$/.test(formula)) return false
  return (/[\w)\]}]\s*$/.test(formula) && !WORD.test(formula)) || opensFormula(text.slice(0, end), at, sign)
}

function closeLastLine(text: string): string {
  const ended = withoutOpenTable(text)
  const start = ended.lastIndexOf('\n') + 1
  const line = ended.slice(start)
  const closed = ended.slice(0, start) + (LONE_MARK.test(line) ? '' : closeMarks(line))
  return BOLD_BELOW_ITEM.test(closed.slice(startOfLine(ended, start - 1))) ? ended.slice(0, start) : closed
}

/** A row of cells becomes the heading of a table with the rule below it; until then it is a line of bars. */
function withoutOpenTable(text: string): string {
  const end = text.endsWith('\n') ? text.length - 1 : text.length
  const last = startOfLine(text, end)
  const above = startOfLine(text, last - 1)
  if (isFirstRow(text, last)) return text.slice(0, last)
  const rule = text.slice(last, end)
  const isOpen = /^[|:\s-]*$/.test(rule) && countCells(rule) < countCells(text.slice(above, last - 1))
  return isOpen && isFirstRow(text, above) ? text.slice(0, above) : text
}

const startOfLine = (text: string, end: number): number => (end > 0 ? text.lastIndexOf('\n', end - 1) + 1 : 0)

/** Words in bars, and no "|x| < 3". */
const ROW = /\|(?: |\p{Script=Han}|\p{L}?$|[\p{L}*`]{2})/uy

const isFirstRow = (text: string, start: number): boolean =>
  beginsRow(text, start) && (start === 0 || !text.startsWith('|', startOfLine(text, start - 1)))

function beginsRow(text: string, start: number): boolean {
  ROW.lastIndex = start
  return ROW.test(text)
}

const countCells = (row: string): number => row.split('|').length

function closeMarks(line: string): string {
  const text = line
    .replace(OPEN_TAG, '')
    .replace(OPEN_IMAGE, '')
    .replace(OPEN_BRACKET, '')
    .replace(OPEN_ADDRESS, (_, image, words) => (image ? '' : words))
  if (openMarks(text) === '') {
    const isClosed = openMarks(text.slice(0, -1)) !== ''
    // One of the marks that come in pairs.
    return isClosed ? text : text.replace(/(?<![*~])[*~]$/, '')
  }
  const words = text.replace(/[*`~]+$/, '').trimEnd()
  return words + openMarks(words)
}

/** What closes the code, the bold and the struck words that a line has left open. */
function openMarks(line: string): string {
  let open: readonly string[] = []
  for (const { 0: mark, index } of line.matchAll(PAIRED_MARK)) {
    const isInCode = open[0]?.startsWith('`')
    if (open.includes(mark)) open = open.slice(open.indexOf(mark) + 1)
    else if (!isInCode && (mark !== '*' || opensEmphasis(line, index))) open = [mark, ...open]
  }
  return open.join('')
}

function opensEmphasis(line: string, index: number): boolean {
  EMPHASIS.lastIndex = index
  return EMPHASIS.test(line)
}
