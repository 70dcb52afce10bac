import { translate } from '../../core/i18n/translate'
import { isTableHead, splitTableRow } from './tableRow'

export type CellValue = number | string

export interface MarkdownTable {
  /** As the answer names it; a workbook may have to change it. */
  readonly name: string
  readonly rows: readonly (readonly CellValue[])[]
  /** The same cells as they were written. */
  readonly rawRows: readonly (readonly string[])[]
}

const SHEET_TITLE = /^#{1,3}\s*工作表\s*[：:]\s*(.*\S)\s*$/
const TABLE_LINE = /^\|.*\|/
const SEPARATOR = /^[\s:|-]+$/

/** Every table of an answer, those inside code blocks too. */
export function parseMarkdownTables(markdown: string): MarkdownTable[] {
  const tables: MarkdownTable[] = []
  let pendingName: string | null = null
  let rawRows: string[][] = []
  const close = () => {
    if (rawRows.length === 0) return
    const name = pendingName ?? translate('表{n}', { n: tables.length + 1 })
    tables.push({ name, rawRows, rows: rawRows.map(row => row.map(cell => cellValue(withoutMarks(cell)))) })
    pendingName = null
    rawRows = []
  }

  const lines = markdown.split('\n')
  /** Whether the table has a separator: what stands below it needs no outer bars. */
  let isRuled = false
  for (const [index, line] of lines.entries()) {
    const text = line.trim()
    const title = SHEET_TITLE.exec(line)?.[1]
    isRuled = !title && /^(?!>).*\|/.test(text) && (isRuled || isTableHead(text, lines[index + 1]))
    if (isRuled || TABLE_LINE.test(text)) {
      if (!SEPARATOR.test(text)) rawRows.push(splitTableRow(text))
      continue
    }
    close()
    pendingName = title ?? pendingName
  }
  close()
  return tables
}

/**
 * Answers set totals in bold, which would make a text of the number, and functions as code. "2**3**4" is no
 * emphasis.
 */
const withoutMarks = (cell: string): string =>
  cell.replace(/`([^`]+)`|(?<![\w*])\*\*(?=\S)([^*]*[^*\s])\*\*(?![\w*])/g, '$1$2')

/** A number where the text is written as a spreadsheet would write it, else the text. */
export function cellValue(source: string): CellValue {
  const text = source.trim()
  // Long digits are identities, and so are those with a leading zero.
  if (text.length > 15 || !/^-?\d+(\.\d+)?%?$/.test(text) || /^-?0\d/.test(text)) return text
  return text.endsWith('%') ? Number(text.slice(0, -1)) / 100 : Number(text)
}

const NO_TABLE = 'NO_TABLE'

/** There is nothing to fill a workbook with; the message is for the user. */
export const noTableError = (): Error & { readonly code: string } =>
  Object.assign(new Error(translate('这条回答里没有表格内容，无法导出 Excel')), { code: NO_TABLE })

export const isNoTableError = (error: unknown): error is Error =>
  error instanceof Error && 'code' in error && error.code === NO_TABLE
