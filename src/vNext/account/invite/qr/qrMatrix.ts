import { QR_EC_LEVEL_BITS, type QrLevel, qrSize } from './qrCapacity'

/** Row by row and without the light border; true is dark. */
export type QrModules = readonly (readonly boolean[])[]

/** The symbol while it is drawn. Rows first: `modules[y][x]`. */
export interface QrMatrix {
  readonly size: number
  readonly modules: boolean[][]
  /** Where the patterns stand that tell a reader what it looks at; data and masks leave them alone. */
  readonly reserved: boolean[][]
}

export function createQrMatrix(version: number): QrMatrix {
  const size = qrSize(version)
  const blank = () => Array.from({ length: size }, () => Array<boolean>(size).fill(false))
  return { size, modules: blank(), reserved: blank() }
}

function put(rows: boolean[][], x: number, y: number, value: boolean): void {
  const row = rows[y]
  if (row) row[x] = value
}

function qrSetFunctionModule({ modules, reserved }: QrMatrix, x: number, y: number, dark: boolean): void {
  put(modules, x, y, dark)
  put(reserved, x, y, true)
}

export function qrDrawFunctionPatterns(matrix: QrMatrix, version: number, level: QrLevel): void {
  const { size } = matrix
  for (let index = 0; index < size; index += 1) {
    qrSetFunctionModule(matrix, 6, index, index % 2 === 0)
    qrSetFunctionModule(matrix, index, 6, index % 2 === 0)
  }
  qrDrawFinder(matrix, 3, 3)
  qrDrawFinder(matrix, size - 4, 3)
  qrDrawFinder(matrix, 3, size - 4)
  const positions = qrAlignmentPositions(version)
  const last = positions.length - 1
  positions.forEach((x, column) => {
    positions.forEach((y, row) => {
      const isOnFinder = (column === 0 && (row === 0 || row === last)) || (column === last && row === 0)
      if (!isOnFinder) qrDrawAlignment(matrix, x, y)
    })
  })
  // Only keeps the place: the mask is not chosen yet.
  qrDrawFormatBits(matrix, level, 0)
  if (version >= 7) qrDrawVersionBits(matrix, version)
}

/** A large eye in a corner, with the light border that sets it apart. */
function qrDrawFinder(matrix: QrMatrix, centreX: number, centreY: number): void {
  const isInside = (place: number) => place >= 0 && place < matrix.size
  forSquare(4, (dx, dy, ring) => {
    const [x, y] = [centreX + dx, centreY + dy]
    if (isInside(x) && isInside(y)) qrSetFunctionModule(matrix, x, y, ring !== 2 && ring !== 4)
  })
}

function qrDrawAlignment(matrix: QrMatrix, centreX: number, centreY: number): void {
  forSquare(2, (dx, dy, ring) => qrSetFunctionModule(matrix, centreX + dx, centreY + dy, ring !== 1))
}

/** Every place around a centre, with the number of its ring. */
function forSquare(radius: number, draw: (dx: number, dy: number, ring: number) => void): void {
  for (let dy = -radius; dy <= radius; dy += 1) {
    for (let dx = -radius; dx <= radius; dx += 1) draw(dx, dy, Math.max(Math.abs(dx), Math.abs(dy)))
  }
}

/** The columns, and rows, on which alignment patterns are centred. */
function qrAlignmentPositions(version: number): number[] {
  if (version === 1) return []
  const count = Math.floor(version / 7) + 2
  const step = Math.ceil((4 * version + 4) / (2 * count - 2)) * 2
  const fromTheEnd = Array.from({ length: count - 1 }, (_, index) => 4 * version + 10 - index * step)
  return [6, ...fromTheEnd.reverse()]
}

/** Says twice how the data are corrected and masked. */
export function qrDrawFormatBits(matrix: QrMatrix, level: QrLevel, mask: number): void {
  const { size } = matrix
  const data = QR_EC_LEVEL_BITS[level] * 8 + mask
  const bits = ((data << 10) | bchRemainder(data, 10, 0x537)) ^ 0x5412
  for (let index = 0; index < 15; index += 1) {
    const dark = ((bits >> index) & 1) === 1
    // The first copy turns round the upper left eye and steps over the timing patterns.
    if (index < 8) qrSetFunctionModule(matrix, 8, index < 6 ? index : index + 1, dark)
    else qrSetFunctionModule(matrix, index === 8 ? 7 : 14 - index, 8, dark)
    if (index < 8) qrSetFunctionModule(matrix, size - 1 - index, 8, dark)
    else qrSetFunctionModule(matrix, 8, size - 15 + index, dark)
  }
  qrSetFunctionModule(matrix, 8, size - 8, true)
}

function qrDrawVersionBits(matrix: QrMatrix, version: number): void {
  const bits = (version << 12) | bchRemainder(version, 12, 0x1f25)
  for (let index = 0; index < 18; index += 1) {
    const dark = ((bits >> index) & 1) === 1
    const far = matrix.size - 11 + (index % 3)
    const near = Math.floor(index / 3)
    qrSetFunctionModule(matrix, far, near, dark)
    qrSetFunctionModule(matrix, near, far, dark)
  }
}

/** The check bits by which a reader repairs the few bits that it needs before all others. */
function bchRemainder(value: number, length: number, generator: number): number {
  let remainder = value
  for (let step = 0; step < length; step += 1) {
    remainder = (remainder << 1) ^ ((remainder >> (length - 1)) * generator)
  }
  return remainder
}

/** Writes the codewords in columns of two, up and down in turn, from the lower right corner. */
export function qrPlaceCodewords({ size, modules, reserved }: QrMatrix, codewords: readonly number[]): void {
  let bit = 0
  for (let pair = size - 1; pair >= 1; pair -= 2) {
    // The timing pattern takes a column of its own.
    if (pair === 6) pair = 5
    const isUpward = ((pair + 1) & 2) === 0
    for (let step = 0; step < size; step += 1) {
      const y = isUpward ? size - 1 - step : step
      for (const x of [pair, pair - 1]) {
        if (reserved[y]?.[x]) continue
        const codeword = codewords[bit >> 3] ?? 0
        put(modules, x, y, ((codeword >> (7 - (bit & 7))) & 1) === 1)
        bit += 1
      }
    }
  }
}
