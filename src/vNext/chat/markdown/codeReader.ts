/** Part of an answer, by its offsets. */
export interface Stretch {
  readonly start: number
  readonly end: number
}

export interface CodeReading {
  /** Code blocks by their lines, code within the text with its marks. */
  readonly code: readonly Stretch[]
  /** Up to here no further text changes what is code. */
  readonly settledEnd: number
  /** The code block that the text ends in: where its first line begins, and the marks that close it. */
  readonly openFence: Fence | null
  /** Where code within the text begins that the last line has not closed yet. */
  readonly openSpan: number | null
  /** Paragraphs with more marks than a parser gets through in a moment. */
  readonly crowded: readonly Stretch[]
}

/** A quotation, or an item of a list with the width of what stands before its text. */
type Container = 'quotation' | number

interface Fence {
  readonly start: number
  readonly mark: string
}

/** The start of a line at which no paragraph is open: reading can go on from here. */
interface Place {
  readonly offset: number
  readonly containers: readonly Container[]
  readonly fence: Fence | null
}

/** Nobody nests deeper; a parser that had to would run out of stack. */
export const MAX_NESTING = 30
/** A parser's time grows with the square of the marks in one paragraph. */
const MAX_MARKS = 1000

const MARK = /\\[\s\S]|([`*_~$])\1{0,2}|[[\]<!&@]/g
const OPENING_FENCE = /^ {0,3}(?:(`{3,})[^`]*|(~{3,}).*)$/
const QUOTATION = /^ {0,3}> ?/
const ITEM = /^ {0,3}(?:[-*+]|(\d{1,9})[.)])(?=( *)(.?))/
const RULE = /^ {0,3}([-_*])(?: *\1){2,} *$/
const HEADING = /^ {0,3}#{1,6}(?: |$)/
const UNDERLINE = /^ {0,3}=+ *$/
const TABLE_RULE = /^ {0,3}(?=.*\|)(?=.*-)[ |:-]+$/

/**
 * Tells the code in a text that grows from everything else, as the parser will. Each call takes the whole text
 * so far and reads only its end.
 */
export function createCodeReader(): (text: string) => CodeReading {
  let known = ''
  let place: Place = { offset: 0, containers: [], fence: null }
  let settled: Stretch[] = []
  let settledCrowds: Stretch[] = []

  return text => {
    if (!text.startsWith(known)) {
      place = { offset: 0, containers: [], fence: null }
      settled = []
      settledCrowds = []
    }
    let { offset, containers, fence } = place
    let code: Stretch[] = []
    let crowded: Stretch[] = []
    /** Where the open paragraph, or the open row of a table, begins. */
    let paragraph: number | null = null
    let isTable = false

    const readMarks = (start: number, end: number) => {
      const words = text.slice(start, end)
      if ((words.match(MARK)?.length ?? 0) > MAX_MARKS) crowded.push({ start, end })
      else if (words.includes('`')) code.push(...codeWithin(words, start))
    }
    const settle = (next: Place) => {
      place = next
      settled.push(...code)
      settledCrowds.push(...crowded)
      code = []
      crowded = []
    }

    while (offset < text.length) {
      const lineEnd = text.indexOf('\n', offset)
      const end = lineEnd < 0 ? text.length : lineEnd
      const next = lineEnd < 0 ? text.length : lineEnd + 1
      const source = withoutTabs(text.slice(offset, end))
      const { rest, depth } = enterContainers(source, containers)
      const isWithin = depth === containers.length

      if (fence) {
        if (isWithin) {
          if (closesFence(rest, fence.mark)) {
            code.push({ start: fence.start, end })
            fence = null
          }
          if (lineEnd >= 0) settle({ offset: next, containers, fence })
          offset = next
          continue
        }
        code.push({ start: fence.start, end: offset })
        fence = null
      }

      // An indented line goes on with a paragraph, but ends a table.
      const endsTable = isTable && rest.startsWith('    ')
      const line = readLine(source, containers, paragraph !== null && !endsTable)
      if (paragraph !== null && !line.continues) {
        readMarks(paragraph, offset)
        paragraph = null
        isTable = false
        if (lineEnd >= 0) settle({ offset, containers, fence })
      }
      containers = line.containers
      if (line.kind === 'code') code.push({ start: offset, end })
      if (line.kind === 'fence') fence = { start: offset, mark: line.mark }
      if (line.kind === 'line') readMarks(offset, end)
      if (line.kind === 'text') {
        if (paragraph !== null && !isTable && isWithin && isTableRule(rest, text, offset)) {
          readMarks(paragraph, offset)
          isTable = true
        }
        // Code within the text runs over the lines of a paragraph, but not over the rows of a table.
        if (isTable) readMarks(offset, end)
        paragraph = isTable ? next : (paragraph ?? offset)
      } else if (lineEnd >= 0) {
        settle({ offset: next, containers, fence })
      }
      offset = next
    }

    if (fence) code.push({ start: fence.start, end: text.length })
    if (paragraph !== null) readMarks(paragraph, text.length)
    const lastCode = Math.max(code.at(-1)?.end ?? 0, text.lastIndexOf('\n') + 1)
    const openSpan = fence ? -1 : text.indexOf('`', lastCode)
    known = text.slice(0, place.offset)
    return {
      code: [...settled, ...code],
      settledEnd: place.fence?.start ?? place.offset,
      openFence: fence,
      openSpan: openSpan < 0 ? null : openSpan,
      crowded: [...settledCrowds, ...crowded],
    }
  }
}

interface Line {
  readonly kind: 'blank' | 'code' | 'fence' | 'line' | 'text'
  readonly containers: readonly Container[]
  /** It belongs to the paragraph above it. */
  readonly continues: boolean
  /** What opens a code block. */
  readonly mark: string
}

function readLine(source: string, open: readonly Container[], isInParagraph: boolean): Line {
  const entered = enterContainers(source, open)
  let { rest } = entered
  let containers = open.slice(0, entered.depth)
  let isFollowing = isInParagraph
  while (containers.length < MAX_NESTING) {
    const container = openingContainer(rest, isFollowing && containers.length === open.length)
    if (!container) break
    containers = [...containers, container.kind]
    rest = container.rest
    isFollowing = false
  }

  const line = { containers, continues: false, mark: '' }
  if (rest.trim() === '') return { ...line, kind: 'blank' }
  if (rest.startsWith('    ')) {
    return isFollowing
      ? { ...line, kind: 'text', containers: open, continues: true }
      : { ...line, kind: 'code' }
  }
  const [, backticks, tildes] = OPENING_FENCE.exec(rest) ?? []
  const mark = backticks ?? tildes
  if (mark) return { ...line, kind: 'fence', mark }
  const isUnderline = isFollowing && containers.length === open.length && UNDERLINE.test(rest)
  if (HEADING.test(rest) || RULE.test(rest) || isUnderline) return { ...line, kind: 'line' }
  // The next line of a paragraph need not repeat the marks of its quotation or the indentation of its item.
  return isFollowing
    ? { ...line, kind: 'text', containers: open, continues: true }
    : { ...line, kind: 'text' }
}

/** How many of the open containers a line stands in, and what is left of it there. */
function enterContainers(source: string, containers: readonly Container[]) {
  let rest = source
  let depth = 0
  for (const container of containers) {
    if (container === 'quotation') {
      const mark = QUOTATION.exec(rest)?.[0]
      if (!mark) break
      rest = rest.slice(mark.length)
    } else if (rest.trim() !== '') {
      if (rest.slice(0, container).trim() !== '') break
      rest = rest.slice(container)
    }
    depth += 1
  }
  return { rest, depth }
}

function openingContainer(line: string, isInterrupting: boolean): { kind: Container; rest: string } | null {
  const quotation = QUOTATION.exec(line)?.[0]
  if (quotation) return { kind: 'quotation', rest: line.slice(quotation.length) }

  const [mark, number = '1', space = '', first] = ITEM.exec(line) ?? []
  if (!mark || RULE.test(line) || (first && !space)) return null
  // "1986. A good year" goes on with a paragraph, as does a dash alone.
  if (isInterrupting && (!first || Number(number) !== 1)) return null
  const width = mark.length + (first && space.length < 5 ? space.length : 1)
  return { kind: width, rest: line.slice(width) }
}

/** Whether a line makes a table heading of the one above it. */
function isTableRule(line: string, text: string, offset: number): boolean {
  if (!TABLE_RULE.test(line)) return false
  const heading = text.slice(text.lastIndexOf('\n', offset - 2) + 1, offset - 1)
  return countCells(heading) === countCells(line)
}

const countCells = (row: string): number =>
  row
    .trim()
    .replace(/^\||(?<!\\)\|$/g, '')
    .split(/(?<!\\)\|/).length

function closesFence(line: string, mark: string): boolean {
  const [, closing = ''] = /^ {0,3}(`+|~+) *$/.exec(line) ?? []
  return closing.startsWith(mark)
}

/** Code between backticks ends at the next run of as many. */
function codeWithin(words: string, start: number): Stretch[] {
  const runs = Array.from(words.matchAll(/(\\*)(`+)/g), ({ 1: slashes = '', 2: marks = '', index }) => ({
    at: index + slashes.length,
    length: marks.length,
    // A backslash disarms the first mark, unless another one disarms the backslash.
    disarmed: slashes.length % 2,
  }))
  const code: Stretch[] = []
  for (let index = 0; index < runs.length; index++) {
    const opening = runs[index]
    const length = opening ? opening.length - opening.disarmed : 0
    if (!opening || length === 0) continue
    const closing = runs.findIndex((run, place) => place > index && run.length === length)
    const run = runs[closing]
    if (!run) continue
    code.push({ start: start + opening.at + opening.disarmed, end: start + run.at + run.length })
    index = closing
  }
  return code
}

function withoutTabs(line: string): string {
  const text = line.endsWith('\r') ? line.slice(0, -1) : line
  if (!text.includes('\t')) return text
  let column = 0
  return text.replace(/[^\t]+|\t/g, part => {
    const shown = part === '\t' ? ' '.repeat(4 - (column % 4)) : part
    column += shown.length
    return shown
  })
}
