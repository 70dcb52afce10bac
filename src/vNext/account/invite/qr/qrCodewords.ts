import { type QrLevel, qrCapacity, qrCountBits } from './qrCapacity'

const BYTE_MODE = 0b0100
const GF_POLYNOMIAL = 0x11d

/** The text's bytes as the symbol stores them: mode, length, bytes, padding. */
export function qrEncodeDataCodewords(bytes: Uint8Array, version: number, level: QrLevel): number[] {
  const { dataCodewords } = qrCapacity(version, level)
  const bits: number[] = []
  qrAppendBits(bits, BYTE_MODE, 4)
  qrAppendBits(bits, bytes.length, qrCountBits(version))
  for (const byte of bytes) qrAppendBits(bits, byte, 8)
  qrAppendBits(bits, 0, Math.min(4, dataCodewords * 8 - bits.length))
  qrAppendBits(bits, 0, -bits.length & 7)

  const codewords = Array.from({ length: bits.length / 8 }, (_, index) =>
    bits.slice(index * 8, index * 8 + 8).reduce((byte, bit) => byte * 2 + bit, 0),
  )
  const padding = Array.from({ length: dataCodewords - codewords.length }, (_, index) =>
    index % 2 === 0 ? 0xec : 0x11,
  )
  return [...codewords, ...padding]
}

/** Highest bit first. */
function qrAppendBits(bits: number[], value: number, length: number): void {
  for (let bit = length - 1; bit >= 0; bit -= 1) bits.push((value >> bit) & 1)
}

/** Cuts the data into blocks, each with its own error correction, and deals their bytes out in turn. */
export function qrAddEccAndInterleave(data: readonly number[], version: number, level: QrLevel): number[] {
  const { rawCodewords, blocks, ecCodewordsPerBlock } = qrCapacity(version, level)
  const shortData = Math.floor(rawCodewords / blocks) - ecCodewordsPerBlock
  const shortBlocks = blocks - (rawCodewords % blocks)
  const generator = qrRsGenerator(ecCodewordsPerBlock)

  let start = 0
  const parts = Array.from({ length: blocks }, (_, index) => {
    const end = start + shortData + (index < shortBlocks ? 0 : 1)
    const part = data.slice(start, end)
    start = end
    return { part, correction: qrRsRemainder(part, generator) }
  })
  const dealt = dealOut(parts.map(({ part }) => part))
  return [...dealt, ...dealOut(parts.map(({ correction }) => correction))]
}

/** The first byte of every block, then every second one, and so on; short blocks sit out the last round. */
function dealOut(blocks: readonly (readonly number[])[]): number[] {
  const length = Math.max(...blocks.map(block => block.length))
  return Array.from({ length }, (_, index) => blocks.flatMap(block => block[index] ?? [])).flat()
}

/** Multiplies in GF(256). */
function qrGfMultiply(a: number, b: number): number {
  let product = 0
  for (let bit = 7; bit >= 0; bit -= 1) {
    product = (product << 1) ^ (product & 0x80 ? GF_POLYNOMIAL : 0)
    if ((b >> bit) & 1) product ^= a
  }
  return product
}

/** The product of (x − 2^i) for each i below the degree, without its leading 1. */
function qrRsGenerator(degree: number): number[] {
  const generator = [...Array<number>(degree - 1).fill(0), 1]
  let root = 1
  for (let step = 0; step < degree; step += 1) {
    generator.forEach((coefficient, index) => {
      generator[index] = qrGfMultiply(coefficient, root) ^ (generator[index + 1] ?? 0)
    })
    root = qrGfMultiply(root, 2)
  }
  return generator
}

/** The Reed-Solomon codewords of a block: what is left of its data after division by the generator. */
function qrRsRemainder(data: readonly number[], generator: readonly number[]): number[] {
  const remainder = generator.map(() => 0)
  for (const byte of data) {
    const factor = byte ^ (remainder[0] ?? 0)
    generator.forEach((coefficient, index) => {
      remainder[index] = (remainder[index + 1] ?? 0) ^ qrGfMultiply(coefficient, factor)
    })
  }
  return remainder
}
