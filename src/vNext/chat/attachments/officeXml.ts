import { equationsAsText } from './officeEquations'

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

// A tab with attributes is a tab stop of the paragraph's format, not text.
const WORD_TOKENS =
  /<w:t(?:\s[^<>]*)?>([^<]*)<\/w:t>|<w:(tab|br|cr|noBreakHyphen)(?:\s+w:type="\w+")?\s*\/>|<(\/?)(w:p|w:tbl|w:tc|w:tr|w:moveFrom|mc:Fallback)(?:\s[^<>]*[^<>/])?>/g
const WORD_CHARACTERS: Readonly<Record<string, string>> = {
  tab: '\t',
  br: '\n',
  cr: '\n',
  noBreakHyphen: '-',
}

/** The text of a Word document: paragraphs apart by a blank line, table rows as lines of tabbed cells. */
export function wordXmlText(xml: string): string {
  const blocks: string[] = []
  let paragraph = ''
  let cell: string[] = []
  let row: string[] = []
  let rows: string[] = []
  const depth = { 'w:tbl': 0, 'w:moveFrom': 0, 'mc:Fallback': 0 }

  for (const [, run, character, closing, tag] of equationsAsText(xml, 'w:t').matchAll(WORD_TOKENS)) {
    // Text that was moved away, and drawings repeated for older readers.
    const isHidden = depth['w:moveFrom'] > 0 || depth['mc:Fallback'] > 0
    if (tag === 'w:tbl' || tag === 'w:moveFrom' || tag === 'mc:Fallback') depth[tag] += closing ? -1 : 1
    else if (isHidden) continue
    else if (run !== undefined) paragraph += decodeXmlEntities(run)
    else if (character) paragraph += WORD_CHARACTERS[character] ?? ''

    if (!closing) continue
    if (tag === 'w:p') {
      if (paragraph.trim()) (depth['w:tbl'] > 0 ? cell : blocks).push(paragraph.trimEnd())
      paragraph = ''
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
