/*
 * Turns blobs into data addresses or bare base64 by way of readBlobAsDataUrl, and picks a file
 * extension for an image type. The two base64 functions share base64Part but differ in what a
 * failed read throws.
 */
import { translate } from '../../../core/i18n/translate'
import { readBlobAsDataUrl } from '../../../core/storage/maskEdit'

export { readBlobAsDataUrl }

export async function blobToDataUrlSafe(blob: Blob): Promise<string | null> {
  return readBlobAsDataUrl(blob).catch(() => null)
}

export async function fileToBase64(file: File): Promise<string> {
  // A failed read becomes null and then '', which has no comma, so base64Part throws the
  // translated message; blobToBase64 passes the reader's own error on instead.
  const dataUrl = await blobToDataUrlSafe(file)
  return base64Part(dataUrl ?? '', '读取文件失败')
}

export async function blobToBase64(blob: Blob): Promise<string> {
  const message = '读取文件数据失败'
  const dataUrl = await readBlobAsDataUrl(blob).catch(error => {
    throw error ?? new Error(translate(message))
  })
  return base64Part(dataUrl, message)
}

/**
 * Types not listed here end as 'png'. 'image/webp; charset=x' loses its parameter first and gives
 * 'webp'.
 */
const IMAGE_EXTENSIONS = new Map([
  ['image/svg+xml', 'svg'],
  ['image/webp', 'webp'],
  ['image/jpeg', 'jpg'],
])

/** The type may name a charset too. */
export const imageExtForMime = (mime: string): string =>
  IMAGE_EXTENSIONS.get(mime.replace(/\s*;.*/, '')) ?? 'png'

function base64Part(dataUrl: string, message: string): string {
  const comma = dataUrl.indexOf(',')
  if (comma < 0) throw new Error(translate(message))
  return dataUrl.slice(comma + 1)
}
