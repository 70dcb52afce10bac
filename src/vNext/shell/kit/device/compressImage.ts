/*
 * Turns an image blob into a JPEG data address: the blob is loaded through an object URL, scaled
 * until its longest side fits the limit, drawn on a canvas, encoded and then measured. A picture
 * that cannot be loaded, encoded or made small enough ends in a translated error, and the object
 * URL is revoked either way.
 */
import { translate } from '../../../core/i18n/translate'
import { jpegPen } from './picturePen'

const MAX_ATTACHMENT_IMAGE_SIDE = 1280
const ATTACHMENT_JPEG_QUALITY = 0.85
const MAX_ATTACHMENT_IMAGE_BYTES = 4 * 1024 * 1024

interface Size {
  readonly width: number
  readonly height: number
}

interface LoadedImage {
  readonly image: HTMLImageElement
  /** Gives the picture's memory back; it cannot be drawn afterwards. */
  release(): void
}

/** The picture as a JPEG data address, small enough to send; fails with a message for the user. */
export async function compressImageToDataUrl(file: Blob, maxSide?: number): Promise<string> {
  if (!file.type.startsWith('image/')) throw new Error(translate('只能发送图片文件'))
  const { image, release } = await loadImageFromBlob(file)
  try {
    const dataUrl = drawAsJpeg(image, maxSide)
    // A canvas that the browser cannot encode answers 'data:,' instead of throwing.
    if (!dataUrl.startsWith('data:image/')) throw new Error(translate('图片处理失败，请换一张试试'))
    if (dataUrlByteLength(dataUrl) > MAX_ATTACHMENT_IMAGE_BYTES) {
      throw new Error(translate('这张图片压缩后仍超过 4MB，请换一张小一些的'))
    }
    return dataUrl
  } finally {
    release()
  }
}

export async function loadImageFromBlob(blob: Blob): Promise<LoadedImage> {
  const url = URL.createObjectURL(blob)
  const release = () => URL.revokeObjectURL(url)
  const image = new Image()
  try {
    await new Promise((resolve, reject) => {
      image.onload = resolve
      image.onerror = reject
      image.src = url
    })
  } catch {
    // The caller gets no release function when loading fails, so the URL has to be revoked here;
    // after a success that duty passes to the caller.
    release()
    throw new Error(translate('无法读取这张图片，可能格式暂不支持'))
  }
  return { image, release }
}

export function fitWithinMaxSide(width: number, height: number, limit = MAX_ATTACHMENT_IMAGE_SIDE): Size {
  const longest = Math.max(width, height)
  if (longest <= limit) return { width, height }
  // 8000 × 2000 at 1280 gives 1280 × 320. For 1 × 5000 the short side comes to 0.256 and rounds to
  // 0, so it is raised to 1 to leave something to draw.
  const scaled = (side: number) => Math.max(1, Math.round((side * limit) / longest))
  return { width: scaled(width), height: scaled(height) }
}

/** How many bytes the base64 payload of a data address stands for. */
export function dataUrlByteLength(dataUrl: string): number {
  const payload = dataUrl.slice(dataUrl.indexOf(',') + 1)
  const padding = /=*$/.exec(payload)?.[0].length ?? 0
  // 'YQ==' has 4 characters, so 3 bytes less 2 for the padding leaves 1.
  return Math.floor((payload.length * 3) / 4) - padding
}

function drawAsJpeg(image: HTMLImageElement, maxSide?: number): string {
  // fitWithinMaxSide would hand a size of 0 back unchanged, and an empty canvas has no picture to
  // encode.
  if (image.naturalWidth === 0 || image.naturalHeight === 0) {
    throw new Error(translate('无法读取这张图片，可能已损坏'))
  }
  const { width, height } = fitWithinMaxSide(image.naturalWidth, image.naturalHeight, maxSide)
  const pen = jpegPen(width, height)
  pen.drawImage(image, 0, 0, width, height)
  return pen.canvas.toDataURL('image/jpeg', ATTACHMENT_JPEG_QUALITY)
}
