/*
 * Pins the integer arithmetic and the text form of prices, including the refusals where an exact
 * result is impossible.
 */
import { expect, test } from 'vitest'
import { applyMultiplierMicros, ceilDivMicros, yuanText } from './prices'

// Results round up: 1 × 1 gives (1 + 999,999) / 1,000,000 = 1, not 0. In the last row the product
// passes the safe integer range although the result does not.
test.each([
  [700_000, 1_500_000, 1_050_000],
  [1, 1, 1],
  [0, 1_500_000, 0],
  [9_007_199_254_740_991, 1_000_000, 9_007_199_254_740_991],
])('%i times %i micros is %i', (price, multiplier, result) => {
  expect(applyMultiplierMicros(price, multiplier)).toBe(result)
})

test('amounts that cannot be exact are refused', () => {
  const refused = (code: string, message: string) => expect.objectContaining({ code, message })
  expect(() => applyMultiplierMicros(0.5, 1)).toThrow(
    refused('INVALID_SUPPLIER_INPUT', 'price 必须是非负安全整数'),
  )
  expect(() => ceilDivMicros({ price: 1 }, 0n)).toThrow(
    refused('INVALID_SUPPLIER_INPUT', '换算分母必须大于 0'),
  )
  expect(() => applyMultiplierMicros(Number.MAX_SAFE_INTEGER, 1_000_001)).toThrow(
    refused('SUPPLIER_PRICE_OVERFLOW', '比价结果超出安全整数范围'),
  )
})

test.each([
  [0, '0'],
  [154_000, '0.154'],
  [1, '0.000001'],
  [100_000_000, '100'],
])('%i micro-units read ¥%s', (micros, text) => {
  expect(yuanText(micros)).toBe(text)
})
