import type { ChatItem } from '../../../core/api/types'
import type { DocExportKind, DocSource } from '../../state/docDraft'

const EXPORT_KINDS: ReadonlyMap<string, DocExportKind> = new Map([
  ['xlsx', 'xlsx'],
  ['xls', 'xlsx'],
  ['csv', 'xlsx'],
  ['pptx', 'pptx'],
])

const extensionOf = (name: string): string => name.slice(name.lastIndexOf('.') + 1)

export function docSourceOf(answer: ChatItem, question: ChatItem | null): DocSource | null {
  if (answer.role !== 'assistant' || answer.status !== 'completed' || !question) return null
  const files = (question.files ?? []).filter(file => file.type !== 'link')
  const [file] = files
  if (!file) return null
  return {
    name: file.name,
    otherFiles: files.length - 1,
    chars: file.chars || 0,
    docFileId: file.docFileId,
    exportKind: EXPORT_KINDS.get(extensionOf(file.name).toLowerCase()) ?? 'docx',
    canInplace: file.docFileId !== undefined && /\.(?:docx|xlsx|pptx)$/i.test(file.name),
    instruction: question.content.trim(),
  }
}
