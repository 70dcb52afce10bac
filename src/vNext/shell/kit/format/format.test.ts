import { afterEach, describe, expect, it, vi } from 'vitest'
import {
  dayEndIso,
  dayStartIso,
  fixed,
  formatBalance,
  formatBytes,
  formatCompactCount,
  formatContextWindow,
  formatCount,
  formatDate,
  formatDateTime,
  formatDuration,
  formatElapsed,
  formatEta,
  formatMoney,
  formatMultiplier,
  formatMultiplierShort,
  formatPercent,
  formatTokenCount,
  parseDecimal6,
  parseMoney,
  secondsToMinutes,
} from './index'

afterEach(() => vi.useRealTimers())

/** Rows of [arguments, expected result]. */
function table<Args extends unknown[], Result>(
  name: string,
  call: (...args: Args) => Result,
  rows: readonly (readonly [args: Args, result: Result])[],
) {
  describe(name, () => {
    it.each(rows)('%j gives %j', (args, result) => expect(call(...args)).toBe(result))
  })
}

table('formatMoney', formatMoney, [
  [[2_756_789], '¥2.756789'],
  [[2_750_300], '¥2.7503'],
  [[1_500_000], '¥1.50'],
  [[0], '¥0.00'],
  [[-2500], '-¥0.0025'],
  [[20_480_500_000, { signed: true }], '+¥20,480.50'],
  [[2_756_789, { maxFrac: 2 }], '¥2.76'],
  [[5000, { maxFrac: 2 }], '¥0.01'],
  [[-4000, { maxFrac: 2 }], '-¥0.00'],
  [[1_999_999, { maxFrac: 2 }], '¥2.00'],
])

table('formatBalance', formatBalance, [
  [[98_765_432], '¥98.7654'],
  [[-50], '-¥0.0001'],
  [[49], '¥0.0000'],
  [[1_234_999_999_950], '¥1,235,000.0000'],
])

table('fixed rounds halves up where toFixed does not', fixed, [
  [[12.35, 1], '12.4'],
  [[1.005, 2], '1.01'],
  [[0.5, 0], '1'],
  [[-0.04, 1], '0.0'],
  [[-1.26, 1], '-1.3'],
])

table('formatPercent', formatPercent, [
  [[0.12345], '12.3%'],
  [[0.12345, 0], '12%'],
  [[0.2085], '20.9%'],
])

table('formatCount', formatCount, [
  [[1_234_567], '1,234,567'],
  [[1234.56789], '1,234.568'],
  [[-12_345], '-12,345'],
  [[Number.NaN], '—'],
  [['12'], '—'],
])

table('formatTokenCount', formatTokenCount, [
  [[999.4], '999'],
  [[1250], '1.3k'],
  [[9999], '10k'],
  [[999_999], '1000k'],
  [[1_250_000], '1.3M'],
  [[-5], '0'],
])

table('formatCompactCount', formatCompactCount, [
  [[1234], '1.2K'],
  [[99_999], '100K'],
  [[999_999], '1000K'],
  [[2_000_000], '2M'],
])

table('formatContextWindow', formatContextWindow, [
  [[200_000], '20 万'],
  [[1_050_000], '105 万'],
  [[128_000], '128K'],
  [[131_072], '131K'],
  [[500], '500'],
])

table('formatBytes', formatBytes, [
  [[1023], '1023 B'],
  [[1536], '2 KB'],
  [[1_048_575], '1024 KB'],
  [[33_554_432], '32.0 MB'],
])

table('formatMultiplier', formatMultiplier, [
  [[1_333_333], '×1.333333'],
  [[1_000_000], '×1'],
  [[10_000_000], '×10'],
])

table('formatMultiplierShort', formatMultiplierShort, [
  [[1_333_333], '×1.3333'],
  [[1_000_000], '×1'],
])

table('parseMoney', parseMoney, [
  [[' 7 '], 7],
  [['12.5'], 12.5],
  [['12.345'], null],
  [['.5'], null],
  [['5.'], null],
  [['1e3'], null],
  [['13800138000'], null],
  [['-3'], null],
  [['-3', { allowNegative: true }], -3],
  [['--3', { allowNegative: true }], null],
])

table('parseDecimal6', parseDecimal6, [
  [['1.234567'], 1.234567],
  [['1.2345678'], null],
  [['-1'], null],
])

table('formatDuration', formatDuration, [
  [[999.5], '1,000 毫秒'],
  [[59_999], '60.0 秒'],
  [[3_723_000], '62 分 03 秒'],
  [[-1], '—'],
])

table('formatElapsed', formatElapsed, [
  [[59], '59 秒'],
  [[61], '1 分 01 秒'],
])

table('formatEta', formatEta, [
  [[0], '1 秒'],
  [[59.5], '60 秒'],
  [[61], '2 分钟'],
])

table('secondsToMinutes', secondsToMinutes, [
  [[1], 1],
  [[89], 1],
  [[90], 2],
  [[0], null],
])

// The tests run on a device in UTC+8.
table('dayStartIso', dayStartIso, [
  [['2026-03-05'], '2026-03-04T16:00:00.000Z'],
  [['2026-3-5'], null],
  [['2026-02-30'], null],
])

table('dayEndIso', dayEndIso, [[['2026-03-05'], '2026-03-05T15:59:59.999Z']])

it('names the year only when it is not the present one', () => {
  vi.useFakeTimers({ now: new Date('2026-07-13T00:00:00Z') })
  expect(formatDateTime('2026-01-02T03:04:05Z')).toBe('01-02 11:04')
  expect(formatDateTime('2025-12-31T15:59:59Z')).toBe('2025-12-31 23:59')
  expect(formatDateTime('soon')).toBe('soon')
  expect(formatDate('2025-12-31T16:00:00Z')).toBe('2026-01-01')
})
