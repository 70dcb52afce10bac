/** What one message may carry. */
export const MAX_FILES_PER_MESSAGE = 5
export const MAX_ATTACHED_IMAGES = 5
export const MAX_ATTACHED_TEXT_CHARS = 500_000

export const MAX_DOC_BYTES = 10 * 1024 * 1024
export const ATTACHMENT_ACCEPT = '.pdf,.docx,.xls,.xlsx,.csv,.txt,.md,.pptx'

export type DocumentKind = 'pdf' | 'docx' | 'sheet' | 'pptx' | 'text' | 'unsupported'

interface FileRule {
  readonly kind: DocumentKind
  /** The server can edit it in place. */
  readonly isOffice?: true
  /** Its source is uploaded beside its text, for later editing. */
  readonly isUploaded?: true
}

const FILE_RULES: ReadonlyMap<string, FileRule> = new Map<string, FileRule>([
  ['pdf', { kind: 'pdf', isUploaded: true }],
  ['docx', { kind: 'docx', isOffice: true, isUploaded: true }],
  ['xlsx', { kind: 'sheet', isOffice: true, isUploaded: true }],
  ['pptx', { kind: 'pptx', isOffice: true, isUploaded: true }],
  ['xls', { kind: 'sheet' }],
  ['csv', { kind: 'sheet', isUploaded: true }],
  ['txt', { kind: 'text', isUploaded: true }],
  ['md', { kind: 'text', isUploaded: true }],
  ['markdown', { kind: 'text' }],
])

/** What follows the last dot, in lower case; the whole name where it has none. */
export const fileExtension = (fileName: string): string =>
  fileName.slice(fileName.lastIndexOf('.') + 1).toLowerCase()

/** For the middle of a sentence: of a long name the beginning, and the end, which tells versions and kinds apart. */
export function shortFileName(name: string): string {
  const letters = [...name]
  return letters.length <= 32 ? name : `${letters.slice(0, 18).join('')}…${letters.slice(-12).join('')}`
}

const ruleOf = (fileName: string): FileRule | undefined =>
  fileName.includes('.') ? FILE_RULES.get(fileExtension(fileName)) : undefined

export const documentKind = (fileName: string): DocumentKind => ruleOf(fileName)?.kind ?? 'unsupported'

export const isOfficeDocument = (fileName: string): boolean => ruleOf(fileName)?.isOffice === true

export const canUploadDocumentFile = (fileName: string, size: number): boolean =>
  ruleOf(fileName)?.isUploaded === true && size >= 1 && size <= MAX_DOC_BYTES
