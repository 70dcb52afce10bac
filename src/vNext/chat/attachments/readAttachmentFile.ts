import type { AttachmentFile } from '../../core/api/types'
import { fetchTool, MissingToolError } from '../../core/diagnostics/missingTool'
import { translate } from '../../core/i18n/translate'
import { readTextFile } from '../../shell/kit/device/decodeText'
import { DocumentGuardError, passwordError } from './documentGuard'
import {
  type DocumentKind,
  documentKind,
  fileExtension,
  isOfficeDocument,
  MAX_DOC_BYTES,
  shortFileName,
} from './documentKind'
import { truncateExtractedText } from './extractedText'

/** The text of a picked document; fails with a message for the user. */
export async function readAttachmentFile(file: File): Promise<AttachmentFile> {
  const { name, size } = file
  const named = { name: shortFileName(name) }
  const kind = documentKind(name)
  if (kind === 'unsupported') throw new Error(unsupportedMessage(fileExtension(name)))
  if (!Number.isFinite(size) || size > MAX_DOC_BYTES) {
    throw new Error(translate('「{name}」超过 10 MB，无法安全读取', named))
  }
  const extracted = await extractText(file, kind).catch(error => {
    if (error instanceof MissingToolError) throw error
    const message =
      error instanceof DocumentGuardError
        ? translate(error.message, { ...named, ...error.values })
        : translate('读取「{name}」失败，请换一个文件试试', named)
    throw new Error(message, { cause: error })
  })
  // PDFs have them between their letters, and databases refuse them.
  const text = extracted.replaceAll('\0', '')
  if (!text.trim()) throw new Error(translate('「{name}」没有可提取的文字', named))
  return { name, type: file.type || kind, text: truncateExtractedText(text) }
}

async function extractText(file: File, kind: Exclude<DocumentKind, 'unsupported'>): Promise<string> {
  if (kind === 'text') return readTextFile(file)
  const bytes = new Uint8Array(await file.arrayBuffer())
  if (isEncryptedOffice(bytes)) throw passwordError()
  if (kind === 'pdf') return (await fetchTool(() => import('./readPdf'))).extractPdfText(bytes)
  const { checkZipArchive, extractOfficeText } = await fetchTool(() => import('./readOffice'))
  if (isOfficeDocument(file.name)) checkZipArchive(bytes)
  return extractOfficeText(kind, bytes)
}

/** With a password, office programs put the file into a container of the old formats, under this name. */
function isEncryptedOffice(bytes: Uint8Array): boolean {
  if (bytes[0] !== 0xd0 || bytes[1] !== 0xcf) return false
  return new TextDecoder('utf-16le').decode(bytes).includes('EncryptedPackage')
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
