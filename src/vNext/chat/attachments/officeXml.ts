import { fontSign } from './fontSigns'
import { equationsAsText } from './officeEquations'
import type { ListPlace } from './wordNumbers'

const ENTITIES: ReadonlyMap<string, string> = new Map([
  ['amp', '&'],
  ['lt', '<'],
  ['gt', '>'],
  ['quot', '"'],
  ['apos', "'"],
])

/** In one pass: "&amp;lt;" is the text "&lt;", not "<". */
export function decodeXmlEntities(text: string): string {
  return text.replace(/&(?:#x([0-9a-f]{1,6})|#(\d{1,7})|([a-z]+));/gi, (entity, hex, decimal, name) => {
    if (name) return ENTITIES.get(name) ?? entity
    const code = hex ? Number.parseInt(hex, 16) : Number(decimal)
    return code <= 0x10ffff ? String.fromCodePoint(code) : entity
  })
}

/** The text of one slide, a line for each paragraph that has any. */
export function slideXmlText(xml: string): string {
  return equationsAsText(xml, 'a:t')
    .split('</a:p>')
    .map(paragraph => {
      const runs = paragraph.matchAll(/<a:t(?:\s[^<>]*)?>([^<]*)<\/a:t>/g)
      return decodeXmlEntities(Array.from(runs, run => run[1] ?? '').join('')).trim()
    })
    .filter(Boolean)
    .join('\n')
}

const WORD_TOKENS = new RegExp(
  [
    /<w:t(?:\s[^<>]*)?>([^<]*)<\/w:t>/,
    // A tab with attributes is a tab stop of the paragraph's format, not text.
    /<w:(tab|br|cr|noBreakHyphen)(?:\s+w:type="\w+")?\s*\/>/,
    // Signs that were picked from a font, such as the ticked boxes of forms; and emoji.
    /<w(?:16se)?:sym(?:Ex)?\s+\w+:font="([^"]*)"\s+\w+:char="([\dA-F]{4,5})"/,
    // The boxes of older forms.
    /<w:checkBox>((?:<(?!\/?w:checkBox)[^<>]*>){0,9})<\/w:checkBox>/,
    /<w:(pStyle|numId|ilvl)\s+w:val="([^"]*)"\s*\/>/,
    /<w:((?:foot|end)note)Reference\s[^<>]*?w:id="(-?\d+)"/,
    // In the format of a paragraph that is deleted as a whole, or that is empty and only ends a section.
    /(<w:(?:del|moveFrom)\s[^<>]*\/>|<\/w:sectPr>(?=<\/w:pPr>(?:<w:bookmark[^<>]*>)*<\/w:p>))/,
    /<(\/?)(w:p|w:pPr|w:pPrChange|w:tbl|w:tc|w:tr|w:del|w:moveFrom|mc:Fallback)(?:\s[^<>]*[^<>/])?>/,
  ]
    .map(({ source }) => source)
    .join('|'),
  'g',
)
/** What a box begins with holds only where it does not say how it is now. */
const TICK = /<w:(?:checked|default)(?:\s+w:val="(?:1|true|on)")?\s*\/>(?!.*<w:checked)/s
const WORD_CHARACTERS: Readonly<Record<string, string>> = {
  tab: '\t',
  br: '\n',
  cr: '\n',
  noBreakHyphen: '-',
}

const HIDDEN = ['w:del', 'w:moveFrom', 'w:pPrChange', 'mc:Fallback'] as const

/** What other parts of the file add to the text. */
interface WordParts {
  /** The number before a paragraph. */
  readonly numberOf: (place: ListPlace) => string
  /** The mark of a footnote or an endnote. */
  readonly markOf: (note: string, id: string) => string
}

/** The text of a Word document: paragraphs apart by a blank line, table rows as lines of tabbed cells. */
export function wordXmlText(xml: string, others?: WordParts): string {
  const blocks: string[] = []
  let paragraph = ''
  // Those that the text boxes being read hang in.
  const outer: string[] = []
  let cell: string[] = []
  let row: string[] = []
  let rows: string[] = []
  let place: ListPlace = {}
  const depth = { 'w:tbl': 0, 'w:del': 0, 'w:moveFrom': 0, 'w:pPrChange': 0, 'mc:Fallback': 0 }

  for (const token of equationsAsText(xml, 'w:t').matchAll(WORD_TOKENS)) {
    const [
      ,
      run,
      character,
      font,
      sign = '',
      box,
      property,
      value,
      note,
      id = '',
      uncounted,
      closing,
      tag = '',
    ] = token
    // Text that was deleted or moved away, former formats, and drawings repeated for older readers.
    const isHidden = HIDDEN.some(part => depth[part] > 0)
    if (Object.hasOwn(depth, tag)) depth[tag as keyof typeof depth] += closing ? -1 : 1
    else if (isHidden) continue
    else if (run !== undefined) paragraph += decodeXmlEntities(run)
    else if (character) paragraph += WORD_CHARACTERS[character] ?? ''
    else if (font !== undefined) paragraph += fontSign(font, sign)
    else if (box !== undefined) paragraph += TICK.test(box) ? '☑' : '□'
    else if (property) place[property === 'pStyle' ? 'style' : (property as 'numId' | 'ilvl')] = value
    else if (note) paragraph += others?.markOf(note, id) ?? ''
    else if (uncounted) place.numId = '0'
    else if (tag === 'w:p' && !closing) {
      outer.push(paragraph)
      paragraph = ''
      place = {}
    }

    if (!closing) continue
    if (tag === 'w:pPr') {
      const number = others?.numberOf(place)
      if (number) paragraph += `${decodeXmlEntities(number)} `
    } else if (tag === 'w:p') {
      if (paragraph.trim()) (depth['w:tbl'] > 0 ? cell : blocks).push(paragraph.trimEnd())
      paragraph = outer.pop() ?? ''
    } else if (depth['w:tbl'] === 1 && tag === 'w:tc') {
      row.push(cell.join(' '))
      cell = []
    } else if (depth['w:tbl'] === 1 && tag === 'w:tr') {
      rows.push(row.join('\t'))
      row = []
    } else if (depth['w:tbl'] === 0 && tag === 'w:tbl') {
      blocks.push(rows.join('\n'))
      rows = []
    }
  }
  return blocks.join('\n\n').trim()
}
