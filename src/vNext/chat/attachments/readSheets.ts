import { type CellObject, read, SSF, type WorkBook, type WorkSheet } from '@e965/xlsx'
import { decodeTextBytes } from '../../shell/kit/device/decodeText'
import { isZipArchive, unpackArchive } from './archive'
import { indexOfText, lastIndexOfText } from './byteSearch'
import { DocumentGuardError, passwordError } from './documentGuard'
import { MAX_EXTRACTED_CHARS } from './extractedText'
import { decodeXmlEntities } from './officeXml'

const MAX_SHEETS = 100
const MAX_SHEET_ROWS = 10_000
/** One more than allowed, so that a sheet beyond the limit is noticed. */
const ALL_ROWS = MAX_SHEET_ROWS + 1
/** A large workbook holds many times the text that is kept: its first rows mostly do. */
const ROWS_TO_TRY = [400, 2000, ALL_ROWS] as const

/** Notes, and what marks other kinds of files, wherever it stands: the reader would unpack those unguarded. */
const UNWANTED =
  /^xl\/worksheets\/_rels\/|(META-INF.manifest\.xml|objectdata\.xml|Document\.iwa|index\.zip)$/i

const ROW_END = '</row>'
/** Some programs write "</x:sheetData>". */
const ROWS_END = 'sheetData>'

const textOf = (bytes: Uint8Array): string => new TextDecoder().decode(bytes)
const bytesOf = (text: string): Uint8Array => new TextEncoder().encode(text)

const OPTIONS = {
  dense: true,
  cellHTML: false,
  cellFormula: false,
  // A plain date would read "1/5/24", which could be May.
  dateNF: 'yyyy-mm-dd',
} as const

export async function extractSheetText(bytes: Uint8Array): Promise<string> {
  if (!isZipArchive(bytes)) return workbookText(openOtherWorkbook(bytes), ALL_ROWS) ?? ''

  const parts = await unpackArchive(bytes, path => !UNWANTED.test(path.replaceAll('\0', '')))
  for (const rows of ROWS_TO_TRY) {
    const text = workbookText(await openParts(parts, rows), rows)
    if (text !== null) return text
  }
  return ''
}

function openOtherWorkbook(bytes: Uint8Array): WorkBook {
  if ([0xd0, 0xcf, 0x11, 0xe0].every((byte, index) => bytes[index] === byte)) {
    try {
      SSF.load_table(CHINESE_FORMATS)
      return read(bytes, { ...OPTIONS, type: 'array' })
    } catch (error) {
      // The reader has no code for it.
      throw error instanceof Error && /password/i.test(error.message) ? passwordError() : error
    }
  }
  // The reader takes text without a byte-order mark for Western, and a first column "TABLE_NAME" or "ID" for an
  // old format that begins so. `raw` keeps "007" and dates as written.
  const text = decodeTextBytes(bytes).text.replace(/^(?:TABL|ID)[^",;|\t\r\n]*/, '"$&"')
  // Twice the limit, because blank lines may stand between the rows.
  return read(text, { ...OPTIONS, type: 'string', raw: true, sheetRows: 2 * MAX_SHEET_ROWS })
}

/** Unpacked under guard and packed again without compression: the reader itself would unpack anything. */
async function openParts(parts: ReadonlyMap<string, Uint8Array>, rows: number): Promise<WorkBook> {
  const { zipSync } = await import('fflate')
  const files = Array.from(parts, ([path, content]) => {
    if (path === 'xl/sharedStrings.xml') return [path, withCharacters(content)]
    if (path === 'xl/styles.xml') return [path, withReadableFormats(content)]
    const isSheet = /^xl\/worksheets\/[^/]+\.xml$/.test(path)
    return [path, isSheet ? withCharacters(firstRows(content, rows)) : content]
  })
  return read(zipSync(Object.fromEntries(files), { level: 0 }), { ...OPTIONS, type: 'array' })
}

/** The reader knows no characters beyond 65,535 by their number, such as emoji. */
function withCharacters(xml: Uint8Array): Uint8Array {
  if (indexOfText(xml, '&#') < 0) return xml
  return bytesOf(textOf(xml).replace(/&#(x[\da-f]{5,6}|\d{5,7});/gi, decodeXmlEntities))
}

/** What Chinese workbooks name by its number alone. The reader would show April 3rd as "4/3/24". */
const CHINESE_FORMATS = {
  22: 'yyyy-mm-dd h:mm',
  31: 'yyyy年m月d日',
  32: 'h时mm分',
  33: 'h时mm分ss秒',
  57: 'yyyy年m月',
  58: 'm月d日',
}

// After what already stands as text: quoted, escaped, in brackets, or the two halves of the day.
// A dot behind a word belongs to it, if no digit follows.
const FORMAT_SIGNS =
  /&(quot|#34);.*?&\1;|\\.|[_*].|\[[^[\]]*\]|上午\/下午|([^\0-\x7f]|(?<=[dmy]|[^\0-\x7f])\.(?![0#?]))/giu

/** The reader shows a date as its number where a program wrote "yyyy年m月d日" or "dd.mm.yyyy" without quotes. */
function withReadableFormats(styles: Uint8Array): Uint8Array {
  const quoted = (code: string) =>
    code.replace(FORMAT_SIGNS, (part, _quote, sign) => (sign ? `\\${sign}` : part))
  const formats = Object.entries(CHINESE_FORMATS)
    .map(([number, code]) => `<numFmt numFmtId="${number}" formatCode="${code}"/>`)
    .join('')
  const xml = textOf(styles).replace(
    /<(?:\w+:)?styleSheet[^<>]*>\s*(<(?:\w+:)?numFmts(?:\s[^<>]*[^<>/])?>)?/,
    (start, own) => start + (own ? formats : `<numFmts>${formats}</numFmts>`),
  )
  // Not "0 m²", which would show a month, nor "0!.0,万", which the reader gets wrong: it shows the plain number.
  return bytesOf(xml.replace(/(?<=\sformatCode=")[^"!²³]{1,255}(?=")/g, quoted))
}

/**
 * A sheet with its first rows alone, and an empty text in its last one, which still tells the height. Works on
 * bytes, because most of a large sheet is never needed as text.
 */
function firstRows(sheet: Uint8Array, count: number): Uint8Array {
  const end = lastIndexOfText(sheet, ROWS_END)
  // Links behind the rows would fill cells that have no value, down to the last of a million rows.
  const xml = end < 0 ? sheet : sheet.subarray(0, end + ROWS_END.length)
  let cut = 0
  for (let row = 0; row < count; row++) {
    const rowEnd = indexOfText(xml, ROW_END, cut)
    if (rowEnd < 0) return xml
    cut = rowEnd + ROW_END.length
  }
  // The last with a value: cells that are only formatted have no end tag.
  const last = lastIndexOfText(xml, '<row', lastIndexOfText(xml, '</c>', end))
  if (last < cut) return xml
  const start = /^[^>]*>/.exec(textOf(xml.subarray(last, end)))?.[0] ?? ''
  return bytesOf(`${textOf(xml.subarray(0, cut))}${start}<c t="str"/>${ROW_END}</sheetData>`)
}

/** The text that is kept of a workbook; null where these rows of its sheets are not enough for it. */
function workbookText({ SheetNames: names, Sheets }: WorkBook, rows: number): string | null {
  if (names.length > MAX_SHEETS) throw new DocumentGuardError()
  const sheets = names.flatMap(name => {
    const sheet = Sheets[name]
    if (!sheet) return []
    // Down to the last value: some sheets are formatted down to the last of a million rows.
    return [{ name, sheet, height: sheet['!data']?.length ?? 0 }]
  })
  const tooLong = sheets.find(({ height }) => height > MAX_SHEET_ROWS)
  if (tooLong) {
    const values = { name: tooLong.name, n: MAX_SHEET_ROWS }
    throw new DocumentGuardError('工作表「{name}」超过 {n} 行，请拆分文件后再上传', values)
  }

  const texts: string[] = []
  let length = 0
  for (const { name, sheet, height } of sheets) {
    const text = sheetCsv(sheet)
    length += text.length
    if (text.trim()) texts.push(names.length > 1 ? `# ${name}\n${text}` : text)
    if (length > MAX_EXTRACTED_CHARS) break
    if (height > rows) return null
  }
  return texts.join('\n\n').trim()
}

/**
 * Rows as lines of comma-separated cells. Walks the cells that exist: a sheet can claim sixteen thousand
 * columns and fill three.
 */
function sheetCsv(sheet: WorkSheet): string {
  const rows: readonly ((CellObject | undefined)[] | undefined)[] = sheet['!data'] ?? []
  const lines = Array.from(rows, row =>
    Array.from(row ?? [], csvCell)
      .join(',')
      .replace(/,+$/, ''),
  )
  return lines.join('\n').replace(/\n+$/, '')
}

function csvCell(cell: CellObject | undefined): string {
  const text = cell?.w ?? String(cell?.v ?? '')
  return /[",\n\r]/.test(text) ? `"${text.replaceAll('"', '""')}"` : text
}
