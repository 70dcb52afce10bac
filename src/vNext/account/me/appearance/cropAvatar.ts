import { translate } from '../../../core/i18n/translate'
import { dataUrlByteLength, loadImageFromBlob } from '../../../shell/kit/device/compressImage'
import { jpegPen } from '../../../shell/kit/device/picturePen'

export const AVATAR_IMAGE_SIDE = 128
export const AVATAR_DATA_URL_MAX_BYTES = 64 * 1024
const JPEG_QUALITIES = [0.85, 0.7, 0.55, 0.4]

/** The middle of a photo as a small square picture; fails with a message for the user. */
export async function cropAvatarToDataUrl(file: Blob): Promise<string> {
  if (!file.type.startsWith('image/')) throw new Error(translate('只能选择图片文件'))
  const { image, release } = await loadImageFromBlob(file)
  try {
    const canvas = drawMiddle(image)
    for (const quality of JPEG_QUALITIES) {
      const dataUrl = canvas.toDataURL('image/jpeg', quality)
      if (isFit(dataUrl)) return dataUrl
    }
    throw new Error(translate('这张图片压缩后仍过大，请换一张'))
  } finally {
    release()
  }
}

const isFit = (dataUrl: string) =>
  dataUrl.startsWith('data:image/') && dataUrlByteLength(dataUrl) <= AVATAR_DATA_URL_MAX_BYTES

function drawMiddle(image: HTMLImageElement): HTMLCanvasElement {
  const { naturalWidth: width, naturalHeight: height } = image
  if (width === 0 || height === 0) throw new Error(translate('无法读取这张图片，可能已损坏'))
  const pen = jpegPen(AVATAR_IMAGE_SIDE, AVATAR_IMAGE_SIDE)
  const side = Math.min(width, height)
  const [left, top] = [(width - side) / 2, (height - side) / 2]
  pen.drawImage(image, left, top, side, side, 0, 0, AVATAR_IMAGE_SIDE, AVATAR_IMAGE_SIDE)
  return pen.canvas
}
