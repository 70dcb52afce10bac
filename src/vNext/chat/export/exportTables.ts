import { fetchTool } from '../../core/diagnostics/missingTool'
import type { SaveOutcome } from '../../shell/kit/device/saveOutcome'
import { exportFileName, saveBase64 } from './saveExport'

export { isNoTableError, parseMarkdownTables } from './markdownTables'

const MIME = 'application/vnd.openxmlformats-officedocument.spreadsheetml.sheet'

/** Saves the tables of an answer as a workbook; fails with a `noTableError` when there are none. */
export async function exportMessageXlsx(title: string, markdown: string): Promise<SaveOutcome> {
  const { buildXlsxBase64 } = await fetchTool(() => import('./workbook'))
  const file = await buildXlsxBase64(markdown)
  return saveBase64(`${exportFileName(title, '栖川表格')}.xlsx`, file, MIME)
}
