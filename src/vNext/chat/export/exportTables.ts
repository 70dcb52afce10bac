import { exportFileName, saveBase64 } from './saveExport'

export { parseMarkdownTables } from './markdownTables'

const MIME = 'application/vnd.openxmlformats-officedocument.spreadsheetml.sheet'

/** Saves the tables of an answer as a workbook; fails with a message for the user when there are none. */
export async function exportMessageXlsx(title: string, markdown: string): Promise<string> {
  const { buildXlsxBase64 } = await import('./workbook')
  const file = await buildXlsxBase64(markdown)
  return saveBase64(`${exportFileName(title, '栖川表格')}.xlsx`, file, MIME)
}
