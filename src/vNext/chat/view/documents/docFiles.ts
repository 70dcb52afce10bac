import type { QichuanApi } from '../../../core/api/QichuanApi'
import type { DocJobMode } from '../../../core/api/types'
import { translate } from '../../../core/i18n/translate'
import { saveOrShareFile } from '../../../shell/kit/device/saveOrShareFile'
import type { SaveOutcome } from '../../../shell/kit/device/saveOutcome'
import { exportMessageDocx, exportMessageMarkdown, exportMessagePptx } from '../../export/exportAnswer'
import { exportMessageXlsx, parseMarkdownTables } from '../../export/exportTables'
import type { DocExportKind } from '../../state/docDraft'
import type { SavedSource } from './docJobMarker'

export type ExportKind = DocExportKind | 'md'

export const EXPORTERS = {
  docx: exportMessageDocx,
  pptx: exportMessagePptx,
  xlsx: exportMessageXlsx,
  md: exportMessageMarkdown,
} as const satisfies Record<ExportKind, (title: string, markdown: string) => Promise<SaveOutcome>>

/** What a job has made of a document. */
export interface DocResult {
  readonly resultFileId: string
  readonly resultName: string | null
  readonly mode: DocJobMode
  readonly source: SavedSource
}

export async function saveDocResult(api: QichuanApi, result: DocResult): Promise<SaveOutcome> {
  const { resultFileId, resultName, mode, source } = result
  const blob = await api.docs.content(resultFileId)
  if (mode === 'inplace') {
    const { base: name, extension: ext } = splitFileName(source.name)
    return saveOrShareFile(blob, resultName ?? translate('{name}-原样式修改版.{ext}', { name, ext }))
  }
  const markdown = await blob.text()
  const name = changedName(source)
  const isTableless = source.exportKind === 'xlsx' && parseMarkdownTables(markdown).length === 0
  return isTableless ? saveOrShareFile(blob, `${name}.md`) : EXPORTERS[source.exportKind](name, markdown)
}

/** What a document is called after a change; without an extension. */
export const changedName = ({ name }: SavedSource): string =>
  translate('{name}-修改版', { name: splitFileName(name).base })

/** A name without its extension; a leading dot begins none. */
function splitFileName(name: string): { readonly base: string; readonly extension: string } {
  const dot = name.lastIndexOf('.')
  return dot > 0
    ? { base: name.slice(0, dot), extension: name.slice(dot + 1) || 'docx' }
    : { base: name, extension: 'docx' }
}
