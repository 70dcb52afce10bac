import { strToU8, zipSync } from 'fflate'
import { cutText } from '../../core/cutText'
import { bytesToBase64 } from './bytesToBase64'
import { displayWidth } from './displayWidth'
import { inlinePlainText, parseInline } from './inlineText'
import { type MarkdownTable, noTableError, parseMarkdownTables } from './markdownTables'
import { printableText } from './printableText'

const MAX_SHEET_NAME = 31
// What spreadsheet programs accept; they call a file beyond it damaged.
const MAX_ROW_HEIGHT = 409
const MAX_CELL_CHARS = 32_767

const SHEETS = 'http://schemas.openxmlformats.org/spreadsheetml/2006/main'
const RELATIONS = 'http://schemas.openxmlformats.org/officeDocument/2006/relationships'
const PACKAGE = 'http://schemas.openxmlformats.org/package/2006'
const SHEET_TYPE = 'application/vnd.openxmlformats-officedocument.spreadsheetml'

/** The workbook of an answer's tables, as base64. */
export async function buildXlsxBase64(markdown: string): Promise<string> {
  const tables = parseMarkdownTables(printableText(markdown))
  if (tables.length === 0) throw noTableError()

  const names = new Set<string>()
  for (const table of tables) uniqueSheetName(table.name, names)
  const texts = new Pool()
  const formats = new Pool()
  const sheets = tables.map(table => createSheet(table, texts, formats))
  const parts = {
    '[Content_Types].xml': contentTypesXml(sheets.length),
    '_rels/.rels': relationsXml(['officeDocument', 'xl/workbook.xml']),
    'xl/workbook.xml': workbookXml([...names]),
    'xl/_rels/workbook.xml.rels': relationsXml(
      ...sheets.map((_, index): Relation => ['worksheet', `worksheets/sheet${index + 1}.xml`]),
      ['styles', 'styles.xml'],
      ['sharedStrings', 'sharedStrings.xml'],
    ),
    'xl/styles.xml': stylesXml(formats.entries),
    'xl/sharedStrings.xml': sharedStringsXml(texts.entries),
    ...Object.fromEntries(
      sheets.flatMap(({ xml, addresses }, index) => [
        [`xl/worksheets/sheet${index + 1}.xml`, xml],
        [
          `xl/worksheets/_rels/sheet${index + 1}.xml.rels`,
          relationsXml(...addresses.map((address): Relation => ['hyperlink', address, 'External'])),
        ],
      ]),
    ),
  }
  const files = Object.entries(parts).map(([path, xml]) => [path, strToU8(XML_HEAD + xml)])
  return bytesToBase64(zipSync(Object.fromEntries(files)))
}

/** A name that spreadsheet programs accept and this workbook does not have yet; it is added to the set. */
export function uniqueSheetName(wanted: string, used: Set<string>): string {
  const cleaned = wanted.replace(/[[\]:*?/\\]/g, ' ').replace(/^[\s']+|[\s']+$/g, '')
  const base = cutText(cleaned, MAX_SHEET_NAME) || 'Sheet'
  // "Data" and "data" are the same sheet to them.
  const taken = new Set(Array.from(used, name => name.toLowerCase()))
  let name = base
  for (let number = 2; taken.has(name.toLowerCase()); number++) {
    const suffix = `(${number})`
    name = cutText(base, MAX_SHEET_NAME - suffix.length) + suffix
  }
  used.add(name)
  return name
}

/** Texts that the file keeps once and names by their place. */
class Pool {
  readonly entries: string[] = []
  readonly #places = new Map<string, number>()

  placeOf(entry: string): number {
    const known = this.#places.get(entry)
    if (known !== undefined) return known
    this.#places.set(entry, this.entries.length)
    return this.entries.push(entry) - 1
  }
}

const LONGEST_ADDRESS = 2000

/** A cell that is one link shows its name and opens it; a link among other text shows its address, too. */
function readCell(raw: string): { readonly label: string; readonly address?: string } {
  const [run, ...others] = parseInline(raw)
  if (run?.href && run.href.length <= LONGEST_ADDRESS && others.length === 0) {
    return { label: run.text, address: run.href }
  }
  return { label: inlinePlainText(raw) }
}

interface Sheet {
  readonly xml: string
  /** Where its links lead, in the order of their relations. */
  readonly addresses: readonly string[]
}

function createSheet({ rows, rawRows }: MarkdownTable, texts: Pool, formats: Pool): Sheet {
  const columnCount = Math.max(...rows.map(row => row.length))
  const cellRows = rawRows.map(row => row.map(readCell))
  const links: string[] = []
  const addresses: string[] = []
  const columns = Array.from({ length: columnCount }, (_, column) => column)
  const widths = columns.map(column => {
    const lines = cellRows.flatMap(row => (row[column]?.label ?? '').split('\n'))
    const widest = lines.reduce((width, line) => Math.max(width, displayWidth(line)), 0)
    return Math.min(42, Math.max(12, widest + 2))
  })

  const rowXml = rows.map((row, index) => {
    const written = cellRows[index] ?? []
    const lines = columns.map(column => {
      const room = Math.max(1, (widths[column] ?? 0) - 2)
      const texts = (written[column]?.label ?? '').split('\n')
      return texts.reduce((sum, text) => sum + Math.max(1, Math.ceil(displayWidth(text) / room)), 0)
    })
    const height = Math.min(MAX_ROW_HEIGHT, Math.max(24, Math.max(...lines) * 16 + 8))
    const cells = columns.map(column => {
      const place = `${columnName(column)}${index + 1}`
      const value = row[column] ?? ''
      const { label = '', address } = written[column] ?? {}
      if (address) links.push(`<hyperlink ref="${place}" r:id="rId${addresses.push(address)}"/>`)
      if (typeof value === 'string') {
        const text = texts.placeOf(cutText(label, MAX_CELL_CHARS))
        return `<c r="${place}" s="${address ? LINK_STYLE : 0}" t="s"><v>${text}</v></c>`
      }
      const percent = percentFormat(label)
      const style = percent ? formats.placeOf(percent) + FIRST_FORMAT_STYLE : 0
      return `<c r="${place}" s="${style}"><v>${value}</v></c>`
    })
    return `<row r="${index + 1}" ht="${height}" customHeight="1">${cells.join('')}</row>`
  })

  const columnXml = widths.map((width, column) => {
    return `<col min="${column + 1}" max="${column + 1}" width="${width}" customWidth="1"/>`
  })
  // The order of these elements is part of the format.
  const xml = [
    `<worksheet xmlns="${SHEETS}" xmlns:r="${RELATIONS}">`,
    '<sheetPr><pageSetUpPr fitToPage="1"/></sheetPr>',
    `<dimension ref="A1:${columnName(columnCount - 1)}${rows.length}"/>`,
    `<cols>${columnXml.join('')}</cols>`,
    `<sheetData>${rowXml.join('')}</sheetData>`,
    links.length > 0 ? `<hyperlinks>${links.join('')}</hyperlinks>` : '',
    '<pageMargins left="0.3" right="0.3" top="0.5" bottom="0.5" header="0.2" footer="0.2"/>',
    '<pageSetup paperSize="9" orientation="landscape" fitToWidth="1" fitToHeight="0"/>',
    '</worksheet>',
  ].join('')
  return { xml, addresses }
}

function percentFormat(raw: string): string | null {
  if (!raw.endsWith('%')) return null
  const decimals = raw.slice(0, -1).split('.')[1]?.length ?? 0
  return decimals > 0 ? `0.${'0'.repeat(decimals)}%` : '0%'
}

/** A, B, … Z, AA, AB, … */
function columnName(column: number): string {
  const letter = String.fromCharCode(65 + (column % 26))
  return column < 26 ? letter : columnName(Math.floor(column / 26) - 1) + letter
}

const XML_HEAD = '<?xml version="1.0" encoding="UTF-8" standalone="yes"?>\n'

const XML_ESCAPES: Readonly<Record<string, string>> = {
  '&': '&amp;',
  '<': '&lt;',
  '>': '&gt;',
  '"': '&quot;',
}
const escapeXml = (text: string): string => text.replace(/[&<>"]/g, mark => XML_ESCAPES[mark] ?? mark)

function workbookXml(names: readonly string[]): string {
  const sheets = names.map((name, index) => {
    return `<sheet name="${escapeXml(name)}" sheetId="${index + 1}" r:id="rId${index + 1}"/>`
  })
  return `<workbook xmlns="${SHEETS}" xmlns:r="${RELATIONS}"><sheets>${sheets.join('')}</sheets></workbook>`
}

type Relation = readonly [type: string, target: string, mode?: 'External']

function relationsXml(...relations: readonly Relation[]): string {
  const entries = relations.map(([type, target, mode = 'Internal'], index) => {
    const place = `Target="${escapeXml(target)}" TargetMode="${mode}"`
    return `<Relationship Id="rId${index + 1}" Type="${RELATIONS}/${type}" ${place}/>`
  })
  return `<Relationships xmlns="${PACKAGE}/relationships">${entries.join('')}</Relationships>`
}

function contentTypesXml(sheetCount: number): string {
  const sheets = Array.from({ length: sheetCount }, (_, index) => {
    return `<Override PartName="/xl/worksheets/sheet${index + 1}.xml" ContentType="${SHEET_TYPE}.worksheet+xml"/>`
  })
  return [
    `<Types xmlns="${PACKAGE}/content-types">`,
    '<Default Extension="rels" ContentType="application/vnd.openxmlformats-package.relationships+xml"/>',
    '<Default Extension="xml" ContentType="application/xml"/>',
    `<Override PartName="/xl/workbook.xml" ContentType="${SHEET_TYPE}.sheet.main+xml"/>`,
    `<Override PartName="/xl/styles.xml" ContentType="${SHEET_TYPE}.styles+xml"/>`,
    `<Override PartName="/xl/sharedStrings.xml" ContentType="${SHEET_TYPE}.sharedStrings+xml"/>`,
    ...sheets,
    '</Types>',
  ].join('')
}

function sharedStringsXml(texts: readonly string[]): string {
  const items = texts.map(text => `<si><t xml:space="preserve">${escapeXml(text)}</t></si>`)
  return `<sst xmlns="${SHEETS}" uniqueCount="${texts.length}">${items.join('')}</sst>`
}

// The first style is the plain one, the next that of links.
const LINK_STYLE = 1
const FIRST_FORMAT_STYLE = 2

function stylesXml(percentFormats: readonly string[]): string {
  // Numbers below 164 belong to the formats that every program brings.
  const formatId = (index: number) => 164 + index
  const formats = percentFormats.map(
    (code, index) => `<numFmt numFmtId="${formatId(index)}" formatCode="${code}"/>`,
  )
  const cellStyles = [0, 0, ...percentFormats.map((_, index) => formatId(index))].map((id, style) => {
    const format = `numFmtId="${id}" fontId="${style === LINK_STYLE ? 1 : 0}" fillId="0" borderId="0" xfId="0"`
    const applied = 'applyNumberFormat="1" applyFont="1" applyAlignment="1"'
    return `<xf ${format} ${applied}><alignment vertical="top" wrapText="1"/></xf>`
  })
  return [
    `<styleSheet xmlns="${SHEETS}">`,
    formats.length > 0 ? `<numFmts count="${formats.length}">${formats.join('')}</numFmts>` : '',
    '<fonts count="2"><font><sz val="11"/><name val="Calibri"/><family val="2"/></font>',
    '<font><u/><sz val="11"/><color rgb="FF2F6F8F"/><name val="Calibri"/><family val="2"/></font></fonts>',
    '<fills count="2"><fill><patternFill patternType="none"/></fill>',
    '<fill><patternFill patternType="gray125"/></fill></fills>',
    '<borders count="1"><border><left/><right/><top/><bottom/><diagonal/></border></borders>',
    '<cellStyleXfs count="1"><xf numFmtId="0" fontId="0" fillId="0" borderId="0"/></cellStyleXfs>',
    `<cellXfs count="${cellStyles.length}">${cellStyles.join('')}</cellXfs>`,
    '<cellStyles count="1"><cellStyle name="Normal" xfId="0" builtinId="0"/></cellStyles>',
    '</styleSheet>',
  ].join('')
}
