import { describe, expect, it } from 'vitest'
import {
  checkPriceChange,
  decimalTo2dp,
  formatCreditYuan,
  formatPaidYuan,
  PRICE_CHANGED_NOTICE,
} from './amounts'

it.each([
  ['30.00', '¥30', '¥30.00'],
  ['30.50', '¥30.50', '¥30.50'],
  [' 33 ', '¥33', '¥33.00'],
  ['100', '¥100', '¥100.00'],
  ['免费 ', '免费', '免费'],
  ['1e3', '1e3', '1e3'],
])('shows the amount %j as paid %s and credited %s', (text, paid, credit) => {
  expect(formatPaidYuan(text)).toBe(paid)
  expect(formatCreditYuan(text)).toBe(credit)
})

it.each([
  [' 8 ', '8.00'],
  ['29.9', '29.90'],
  ['1.123456', '1.12'],
  ['1.1234567', null],
  ['-8', null],
  ['', null],
  [null, null],
])('reads the decimal %j as %j', (text, amount) => {
  expect(decimalTo2dp(text)).toBe(amount)
})

describe('the price of a new order', () => {
  const chosen = {
    id: 'p30',
    displayPaid: '¥30',
    displayCredit: '¥33.00',
    paidAmountMicrounits: 30_000_000,
    creditAmountMicrounits: 33_000_000,
    bonusLabel: null,
  }

  it.each([
    ['30.00', '33.00'],
    ['30', '33.000000'],
    // Unreadable amounts leave the package's own.
    ['?', ''],
  ])('is the one of the package for %j and %j', (paidAmount, creditAmount) => {
    expect(checkPriceChange({ paidAmount, creditAmount }, chosen)).toEqual({
      paidLabel: '¥30',
      creditLabel: '¥33.00',
      priceChange: null,
    })
  })

  it.each([
    ['29.90', '33.00', '¥29.90', '¥33.00'],
    ['30.00', '32.00', '¥30', '¥32.00'],
  ])('tells that it changed to %s for %s', (paidAmount, creditAmount, now, credit) => {
    expect(checkPriceChange({ paidAmount, creditAmount }, chosen)).toEqual({
      paidLabel: now,
      creditLabel: credit,
      priceChange: {
        template: PRICE_CHANGED_NOTICE,
        params: { now, credit, before: '¥30', creditBefore: '¥33.00' },
      },
    })
  })
})
