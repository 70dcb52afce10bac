import { fetchTool } from '../../core/diagnostics/missingTool'
import type { SaveOutcome } from '../../shell/kit/device/saveOutcome'
import { bytesToBase64 } from './bytesToBase64'
import { exportFileName, saveBase64 } from './saveExport'

const OFFICE = 'application/vnd.openxmlformats-officedocument.'

export async function exportMessageDocx(title: string, markdown: string): Promise<SaveOutcome> {
  const { buildMessageDocx } = await fetchTool(() => import('./wordDocument'))
  const file = await buildMessageDocx(title, markdown)
  return saveBase64(`${exportFileName(title)}.docx`, file, `${OFFICE}wordprocessingml.document`)
}

export async function exportMessagePptx(title: string, markdown: string): Promise<SaveOutcome> {
  const { buildMessagePptx } = await fetchTool(() => import('./slideDeck'))
  const file = await buildMessagePptx(title, markdown)
  return saveBase64(`${exportFileName(title)}.pptx`, file, `${OFFICE}presentationml.presentation`)
}

export async function exportMessageMarkdown(title: string, markdown: string): Promise<SaveOutcome> {
  const bytes = new TextEncoder().encode(`# ${title}\n\n${markdown}\n`)
  return saveBase64(`${exportFileName(title)}.md`, bytesToBase64(bytes), 'text/markdown;charset=utf-8')
}
