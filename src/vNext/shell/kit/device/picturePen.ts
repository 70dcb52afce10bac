import { translate } from '../../../core/i18n/translate'

/** Draws a picture that is to be kept or sent. Where that cannot be done it fails with a message for the user. */
export function picturePen(canvas: HTMLCanvasElement): CanvasRenderingContext2D {
  const pen = canvas.getContext('2d')
  if (!pen) throw new Error(translate('当前环境不支持图片处理'))
  if (!givesOwnPixels()) {
    throw new Error(translate('浏览器的隐私保护挡住了图片处理，请允许本站读取画布后重试'))
  }
  return pen
}

/** On white: JPEG knows no transparency, and what is transparent would turn black. */
export function jpegPen(width: number, height: number): CanvasRenderingContext2D {
  const pen = picturePen(Object.assign(document.createElement('canvas'), { width, height }))
  pen.fillStyle = '#ffffff'
  pen.fillRect(0, 0, width, height)
  return pen
}

/**
 * Some browsers hand out invented pixels, so that no site can tell its visitors apart by how they draw, and say
 * nothing of it: pictures would come out as plain colours.
 */
function givesOwnPixels(): boolean {
  const pen = Object.assign(document.createElement('canvas'), { width: 1, height: 1 }).getContext('2d')
  pen?.fillRect(0, 0, 1, 1)
  const colours = pen?.getImageData(0, 0, 1, 1).data.slice(0, 3)
  // A little noise, as others add it, does no harm.
  return colours?.every(colour => colour < 16) ?? false
}
