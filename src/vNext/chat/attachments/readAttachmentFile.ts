import type { AttachmentFile } from '../../core/api/types'
import { translate } from '../../core/i18n/translate'
import { checkZipArchive } from './archive'
import { readTextFile } from './decodeText'
import { DocumentGuardError } from './documentGuard'
import {
  type DocumentKind,
  documentKind,
  fileExtension,
  isOfficeDocument,
  MAX_DOC_BYTES,
} from './documentKind'
import { truncateExtractedText } from './extractedText'

type Extract = (bytes: Uint8Array) => Promise<string>

// Each reader is fetched when the first document of its kind is picked.
const READERS: Readonly<Record<Exclude<DocumentKind, 'text' | 'unsupported'>, () => Promise<Extract>>> = {
  pdf: async () => (await import('./readPdf')).extractPdfText,
  docx: async () => (await import('./readWord')).extractDocxText,
  sheet: async () => (await import('./readSheets')).extractSheetText,
  pptx: async () => (await import('./readSlides')).extractSlidesText,
}

/** The text of a picked document; fails with a message for the user. */
export async function readAttachmentFile(file: File): Promise<AttachmentFile> {
  const { name, size } = file
  const kind = documentKind(name)
  if (kind === 'unsupported') throw new Error(unsupportedMessage(fileExtension(name)))
  if (!Number.isFinite(size) || size > MAX_DOC_BYTES) {
    throw new Error(translate('「{name}」超过 10 MB，无法安全读取', { name }))
  }
  const text = await extractText(file, kind).catch(error => {
    if (error instanceof DocumentGuardError) throw error
    throw new Error(translate('读取「{name}」失败，请换一个文件试试', { name }), { cause: error })
  })
  if (!text) throw new Error(translate('「{name}」没有可提取的文字', { name }))
  return { name, type: file.type || kind, text: truncateExtractedText(text) }
}

async function extractText(file: File, kind: Exclude<DocumentKind, 'unsupported'>): Promise<string> {
  if (kind === 'text') return readTextFile(file)
  const bytes = new Uint8Array(await file.arrayBuffer())
  if (isOfficeDocument(file.name)) checkZipArchive(bytes)
  const extract = await READERS[kind]()
  return extract(bytes)
}

function unsupportedMessage(ext: string): string {
  const isOldOffice = ext === 'doc' || ext === 'ppt'
  return translate(
    isOldOffice
      ? '老版 .{ext} 格式无法解析，请先用 Office/WPS 另存为 .{ext}x 再上传'
      : '暂不支持这种文件（.{ext}）',
    { ext },
  )
}
