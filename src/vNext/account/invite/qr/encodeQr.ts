import { type QrLevel, qrChooseVersion } from './qrCapacity'
import { qrAddEccAndInterleave, qrEncodeDataCodewords } from './qrCodewords'
import { qrChooseMask } from './qrMask'
import { createQrMatrix, type QrModules, qrDrawFunctionPatterns, qrPlaceCodewords } from './qrMatrix'

export type { QrModules }

/** The smallest symbol that holds the text, or null where none does. */
export function encodeQr(text: string, level: QrLevel = 'Q'): QrModules | null {
  const bytes = new TextEncoder().encode(text)
  const version = qrChooseVersion(bytes.length, level)
  if (version === null) return null
  const matrix = createQrMatrix(version)
  qrDrawFunctionPatterns(matrix, version, level)
  const data = qrEncodeDataCodewords(bytes, version, level)
  qrPlaceCodewords(matrix, qrAddEccAndInterleave(data, version, level))
  qrChooseMask(matrix, level)
  return matrix.modules
}

/** Path data that paint every dark module, in units of one module from the upper left corner. */
export function qrSvgPath(modules: QrModules): string {
  const runs = modules.flatMap((row, y) => {
    const starts = row.flatMap((dark, x) => (dark && !row[x - 1] ? [x] : []))
    return starts.map(x => {
      const end = row.indexOf(false, x)
      const length = (end < 0 ? row.length : end) - x
      return `M${x} ${y}h${length}v1h-${length}z`
    })
  })
  return runs.join('')
}
