// How much a QR symbol holds, after ISO/IEC 18004. Versions count its sizes, from 1 up.

/** The two bits that name each level of error correction in the symbol. */
export const QR_EC_LEVEL_BITS = { L: 1, M: 0, Q: 3, H: 2 } as const

/** From "L", which bears the least dirt, to "H". */
export type QrLevel = keyof typeof QR_EC_LEVEL_BITS

/** Larger symbols are too fine for a phone held at arm's length. */
export const QR_MAX_VERSION = 20

/** Error-correction codewords in each block, by version. */
export const QR_EC_CODEWORDS: Record<QrLevel, readonly number[]> = {
  L: [7, 10, 15, 20, 26, 18, 20, 24, 30, 18, 20, 24, 26, 30, 22, 24, 28, 30, 28, 28],
  M: [10, 16, 26, 18, 24, 16, 18, 22, 22, 26, 30, 22, 22, 24, 24, 28, 28, 26, 26, 26],
  Q: [13, 22, 18, 26, 18, 24, 18, 22, 20, 24, 28, 26, 24, 20, 30, 24, 28, 28, 26, 30],
  H: [17, 28, 22, 16, 22, 28, 26, 26, 24, 28, 24, 28, 22, 24, 24, 30, 28, 28, 26, 28],
}

/** Blocks that correct their errors by themselves, by version. */
export const QR_EC_BLOCKS: Record<QrLevel, readonly number[]> = {
  L: [1, 1, 1, 1, 1, 2, 2, 2, 2, 4, 4, 4, 4, 4, 6, 6, 6, 6, 7, 8],
  M: [1, 1, 1, 2, 2, 4, 4, 4, 5, 5, 5, 8, 9, 9, 10, 10, 11, 13, 14, 16],
  Q: [1, 1, 2, 2, 4, 4, 6, 6, 8, 8, 8, 10, 12, 16, 12, 17, 16, 18, 21, 20],
  H: [1, 1, 2, 4, 4, 4, 5, 6, 8, 8, 11, 11, 16, 16, 18, 16, 19, 21, 25, 25],
}

export const qrSize = (version: number): number => 4 * version + 17

/** Modules left for data once all patterns have their place. */
export function qrRawDataModules(version: number): number {
  let modules = (16 * version + 128) * version + 64
  if (version >= 2) {
    const alignments = Math.floor(version / 7) + 2
    modules -= (25 * alignments - 10) * alignments - 55
  }
  return version >= 7 ? modules - 36 : modules
}

export interface QrCapacity {
  readonly rawCodewords: number
  readonly dataCodewords: number
  readonly blocks: number
  readonly ecCodewordsPerBlock: number
}

export function qrCapacity(version: number, level: QrLevel): QrCapacity {
  const rawCodewords = Math.floor(qrRawDataModules(version) / 8)
  const blocks = QR_EC_BLOCKS[level][version - 1] ?? 0
  const ecCodewordsPerBlock = QR_EC_CODEWORDS[level][version - 1] ?? 0
  return {
    rawCodewords,
    dataCodewords: rawCodewords - ecCodewordsPerBlock * blocks,
    blocks,
    ecCodewordsPerBlock,
  }
}

export const qrCountBits = (version: number): number => (version < 10 ? 8 : 16)

/** The smallest version that holds so many bytes, or null. */
export function qrChooseVersion(byteCount: number, level: QrLevel): number | null {
  for (let version = 1; version <= QR_MAX_VERSION; version += 1) {
    const neededBits = 4 + qrCountBits(version) + 8 * byteCount
    if (qrCapacity(version, level).dataCodewords * 8 >= neededBits) return version
  }
  return null
}
