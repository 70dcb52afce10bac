/** Marks that mean nothing yet, or something else: a dash below a line of text would make it a heading. */
const LONE_MARK = /^\s*(?:-+|=+|\*+|_+|#{1,6}|`{1,2})\s*$/
const OPEN_ADDRESS = /(!?)\[([^[\]]*)\]\([^()\s]*$/
const PAIRED_MARK = /(?<!`)`(?!`)|\*{2,}(?!\s)|(?<=\S)\*{2,}/g
const FORMULA_MARK = /\\[\s\S]|\$+/g

/**
 * An answer that is still being written, its end as it will look once complete: bold words are bold from their
 * first letter, and no mark, address or formula source flashes up before its end arrives.
 */
export function closeLooseEnd(text: string): string {
  const isInCode = text.split('```').length % 2 === 0
  return isInCode ? text : closeLastLine(withoutOpenFormula(text))
}

function withoutOpenFormula(text: string): string {
  const from = Math.max(text.lastIndexOf('\n\n'), text.lastIndexOf('`')) + 1
  const paragraph = text.slice(from)
  let open: { readonly mark: string; readonly index: number } | null = null
  for (const { 0: mark, index } of paragraph.matchAll(FORMULA_MARK)) {
    if (open) open = mark === CLOSING_MARKS.get(open.mark) ? null : open
    else if (CLOSING_MARKS.has(mark)) open = { mark, index }
  }
  if (!open) return text
  const isFormula = open.mark !== '$' || looksLikeFormula(paragraph.slice(open.index + 1))
  return isFormula ? text.slice(0, from + open.index) : text
}

/** Whether a dollar sign begins neither a price nor the name of a variable. */
const looksLikeFormula = (rest: string): boolean =>
  !/^[\s\d]|\p{Script=Han}/u.test(rest) && (/[\\^_=]/.test(rest) || !/\s/.test(rest))

const CLOSING_MARKS: ReadonlyMap<string, string> = new Map([
  ['$', '$'],
  ['$$', '$$'],
  ['\\(', '\\)'],
  ['\\[', '\\]'],
])

function closeLastLine(text: string): string {
  const start = text.lastIndexOf('\n') + 1
  const line = text.slice(start)
  const aboveStart = start > 0 ? text.lastIndexOf('\n', start - 2) + 1 : 0
  const above = text.slice(aboveStart, Math.max(aboveStart, start - 1))
  if (isHeading(above, line)) return text.slice(0, aboveStart)
  const isRowOrMark = LONE_MARK.test(line) || (line.startsWith('| ') && !above.startsWith('|'))
  return text.slice(0, start) + (isRowOrMark ? '' : closeMarks(line))
}

/** A row of cells becomes the heading of a table with the rule below it; until then it is a line of bars. */
const isHeading = (above: string, line: string): boolean =>
  above.startsWith('| ') && /^[|:\s-]*$/.test(line) && line.split('|').length < above.split('|').length

function closeMarks(line: string): string {
  const text = line.replace(OPEN_ADDRESS, (_, image, words) => (image ? '' : words))
  if (openMarks(text) === '') return text
  const words = text.replace(/[*`]+$/, '').trimEnd()
  return words + openMarks(words)
}

/** What closes the code and the bold words that a line has left open. */
function openMarks(line: string): string {
  let code = ''
  let bold = ''
  for (const [mark] of line.matchAll(PAIRED_MARK)) {
    if (mark === '`') code = code ? '' : mark
    else if (!code) bold = bold ? '' : mark
  }
  return code + bold
}
