import { createHash } from 'node:crypto'
import { expect, it } from 'vitest'
import { encodeQr, qrSvgPath } from './encodeQr'
import { qrCapacity, qrChooseVersion } from './qrCapacity'

const CAPACITIES = [
  ...[11, 20, 32, 46, 60, 74, 86, 108, 130, 151],
  ...[177, 203, 241, 258, 292, 322, 364, 394, 442, 482],
]

it('takes the smallest symbol that holds the text, and none where the largest is too small', () => {
  const versions = CAPACITIES.map((_, index) => index + 1)
  expect(CAPACITIES.map(bytes => qrChooseVersion(bytes, 'Q'))).toEqual(versions)
  expect(CAPACITIES.map(bytes => qrChooseVersion(bytes + 1, 'Q'))).toEqual([...versions.slice(1), null])
  for (const [level, bytes] of [
    ['L', 858],
    ['M', 666],
    ['H', 382],
  ] as const) {
    expect([qrChooseVersion(bytes, level), qrChooseVersion(bytes + 1, level)]).toEqual([20, null])
  }
  // A Chinese character takes three bytes.
  expect([encodeQr('栖川栖')?.length, encodeQr('栖川栖川')?.length]).toEqual([21, 25])
  expect(encodeQr('x'.repeat(483))).toBeNull()
})

it('draws what other readers read', () => {
  // Two other decoders have read these very symbols: one full of text for each size and level.
  const paths = (['L', 'M', 'Q', 'H'] as const).flatMap(level =>
    CAPACITIES.map((_, index) => {
      const bytes = qrCapacity(index + 1, level).dataCodewords - 3
      const symbol = encodeQr('qichuan/'.repeat(bytes).slice(0, bytes), level)
      return symbol && qrSvgPath(symbol)
    }),
  )
  expect(createHash('sha256').update(JSON.stringify(paths)).digest('hex').slice(0, 16)).toBe(
    '9f1106d38ef4d6e1',
  )
})

it('paints each run of dark modules once', () => {
  expect(
    qrSvgPath([
      [true, true, true],
      [false, true, false],
      [true, false, true],
    ]),
  ).toBe('M0 0h3v1h-3zM1 1h1v1h-1zM0 2h1v1h-1zM2 2h1v1h-1z')
})
