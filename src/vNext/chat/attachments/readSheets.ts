import type { CellObject, WorkSheet } from '@e965/xlsx'
import { translate } from '../../core/i18n/translate'
import { unpackArchive } from './archive'
import { decodeTextBytes } from './decodeText'
import { DocumentGuardError } from './documentGuard'
import { MAX_EXTRACTED_CHARS } from './extractedText'

const MAX_SHEETS = 100
const MAX_SHEET_ROWS = 10_000

type SheetReader = typeof import('@e965/xlsx')

export async function extractSheetText(bytes: Uint8Array): Promise<string> {
  const reader = await import('@e965/xlsx')
  const workbook = await openWorkbook(reader, bytes)
  const names = workbook.SheetNames
  if (names.length > MAX_SHEETS) throw new DocumentGuardError()
  const sheets = names.flatMap(name => {
    const sheet = workbook.Sheets[name]
    return sheet ? [{ name, sheet }] : []
  })
  for (const { name, sheet } of sheets) {
    const range = String(sheet['!fullref'] ?? sheet['!ref'] ?? 'A1')
    if (reader.utils.decode_range(range).e.r >= MAX_SHEET_ROWS) {
      const message = '工作表「{name}」超过 {n} 行，请拆分文件后再上传'
      throw new DocumentGuardError(translate(message, { name, n: MAX_SHEET_ROWS }))
    }
  }

  const texts: string[] = []
  let length = 0
  for (const { name, sheet } of sheets) {
    const text = sheetCsv(sheet)
    if (!text.trim()) continue
    texts.push(names.length > 1 ? `# ${name}\n${text}` : text)
    length += text.length
    if (length > MAX_EXTRACTED_CHARS) break
  }
  return texts.join('\n\n').trim()
}

async function openWorkbook(reader: SheetReader, bytes: Uint8Array) {
  const options = {
    sheetRows: MAX_SHEET_ROWS + 1,
    dense: true,
    cellHTML: false,
    cellFormula: false,
    // A plain date would read "1/5/24", which could be May.
    dateNF: 'yyyy-mm-dd',
  } as const
  if (startsWith(bytes, [0x50, 0x4b])) {
    // Unpacked under guard and packed again without compression: the reader itself would unpack anything.
    const { zipSync } = await import('fflate')
    const parts = Object.fromEntries(await unpackArchive(bytes))
    return reader.read(zipSync(parts, { level: 0 }), { ...options, type: 'array' })
  }
  if (startsWith(bytes, [0xd0, 0xcf, 0x11, 0xe0])) return reader.read(bytes, { ...options, type: 'array' })
  // The reader takes text without a byte-order mark for Western; `raw` keeps "007" and dates as written.
  return reader.read(decodeTextBytes(bytes).text, { ...options, type: 'string', raw: true })
}

const startsWith = (bytes: Uint8Array, signature: readonly number[]): boolean =>
  signature.every((byte, index) => bytes[index] === byte)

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
