import { translate } from '../../../core/i18n/translate'

/**
 * Fails with a message for the user where pictures would come out as plain colours: some browsers hand out
 * invented pixels, so that no site can tell its visitors apart by how they draw, and say nothing of it.
 */
export function checkCanvas(): void {
  const pen = Object.assign(document.createElement('canvas'), { width: 1, height: 1 }).getContext('2d')
  if (!pen) return // whoever draws finds out
  pen.fillRect(0, 0, 1, 1)
  // A little noise, as others add it, does no harm.
  const isBlack = pen
    .getImageData(0, 0, 1, 1)
    .data.slice(0, 3)
    .every(colour => colour < 16)
  if (!isBlack) throw new Error(translate('浏览器的隐私保护挡住了图片处理，请允许本站读取画布后重试'))
}
