import type { QrLevel } from './qrCapacity'
import { type QrMatrix, type QrModules, qrDrawFormatBits } from './qrMatrix'

// A mask turns modules over in a regular pattern, so that the data form neither large areas nor false eyes.

/** Where each mask turns modules over. */
const QR_MASKS: readonly ((x: number, y: number) => boolean)[] = [
  (x, y) => (x + y) % 2 === 0,
  (_, y) => y % 2 === 0,
  x => x % 3 === 0,
  (x, y) => (x + y) % 3 === 0,
  (x, y) => (Math.floor(x / 3) + Math.floor(y / 2)) % 2 === 0,
  (x, y) => ((x * y) % 2) + ((x * y) % 3) === 0,
  (x, y) => (((x * y) % 2) + ((x * y) % 3)) % 2 === 0,
  (x, y) => (((x + y) % 2) + ((x * y) % 3)) % 2 === 0,
]

/** The runs of a line through the middle of an eye: dark, light, dark, light, dark. */
const EYE = [1, 1, 3, 1, 1]

const QR_PENALTY_N1 = 3
const QR_PENALTY_N2 = 3
const QR_PENALTY_N3 = 40
const QR_PENALTY_N4 = 10

/** Leaves the matrix with the mask that is easiest to read; of equals, the first. */
export function qrChooseMask(matrix: QrMatrix, level: QrLevel): void {
  let best = { mask: 0, penalty: Number.POSITIVE_INFINITY }
  for (const mask of QR_MASKS.keys()) {
    qrApplyMask(matrix, mask)
    qrDrawFormatBits(matrix, level, mask)
    const penalty = qrPenaltyScore(matrix.modules)
    if (penalty < best.penalty) best = { mask, penalty }
    qrApplyMask(matrix, mask)
  }
  qrApplyMask(matrix, best.mask)
  qrDrawFormatBits(matrix, level, best.mask)
}

/** Done twice, it undoes itself. */
function qrApplyMask({ modules, reserved }: QrMatrix, mask: number): void {
  const qrMaskBit = QR_MASKS[mask]
  modules.forEach((row, y) => {
    row.forEach((dark, x) => {
      if (!reserved[y]?.[x] && qrMaskBit?.(x, y)) row[x] = !dark
    })
  })
}

const qrPenaltyScore = (modules: QrModules): number => sum(Object.values(qrPenaltyTerms(modules)))

/** What makes a symbol hard to read. */
function qrPenaltyTerms(modules: QrModules) {
  const area = modules.length ** 2
  const columns = modules.map((_, x) => modules.map(row => row[x] === true))
  const lines = [...modules, ...columns].map(runsOf)
  const dark = modules.flat().filter(Boolean).length
  return {
    runs: sum(lines.flat().map(run => (run < 5 ? 0 : QR_PENALTY_N1 + run - 5))),
    blocks: countBlocks(modules) * QR_PENALTY_N2,
    finders: sum(lines.map(qrCountFinderPatterns)) * QR_PENALTY_N3,
    balance: (Math.ceil(Math.abs(20 * dark - 10 * area) / area) - 1) * QR_PENALTY_N4,
  }
}

const sum = (values: readonly number[]): number => values.reduce((total, value) => total + value, 0)

/** Lengths of the runs of one colour: light, dark, light and so on; the first and the last are light, if empty. */
function runsOf(line: readonly boolean[]): number[] {
  const runs = [0]
  let isDark = false
  for (const dark of line) {
    if (dark !== isDark) runs.push(0)
    isDark = dark
    runs[runs.length - 1] = (runs.at(-1) ?? 0) + 1
  }
  return isDark ? [...runs, 0] : runs
}

/** How often a line looks as if it crossed an eye, counted for each side on which it is light for long. */
function qrCountFinderPatterns(runs: readonly number[]): number {
  const size = sum(runs)
  // The light border of the symbol lengthens the outer runs.
  const bordered = runs.map((run, index) => (index === 0 || index === runs.length - 1 ? run + size : run))
  let found = 0
  for (let start = 0; start + 7 <= bordered.length; start += 2) {
    const [before = 0, unit = 0, after = 0] = [bordered[start], bordered[start + 1], bordered[start + 6]]
    const isEye = EYE.every((width, step) => bordered[start + 1 + step] === width * unit)
    if (!isEye || before < unit || after < unit) continue
    if (before >= 4 * unit) found += 1
    if (after >= 4 * unit) found += 1
  }
  return found
}

/** Squares of two by two in one colour; they may overlap. */
function countBlocks(modules: QrModules): number {
  let blocks = 0
  modules.forEach((row, y) => {
    const above = modules[y - 1]
    row.forEach((dark, x) => {
      if (x > 0 && above && dark === row[x - 1] && dark === above[x] && dark === above[x - 1]) blocks += 1
    })
  })
  return blocks
}
