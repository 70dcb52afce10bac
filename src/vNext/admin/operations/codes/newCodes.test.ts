import { describe, expect, it } from 'vitest'
import { derivePriceField, rechargeCodePriceRule } from './codePrice'
import { type NewCodesForm, openNewCodesForm, readNewCodesForm } from './newCodesForm'

describe('the price of a code', () => {
  it.each([
    ['paid', ' ', {}],
    ['paid', '50', { paidAmountMicrounits: 50_000_000 }],
    ['paid', '0', '每码实付需为大于 0 的金额（元，最多两位小数）'],
    ['paid', '49.005', '每码实付需为大于 0 的金额（元，最多两位小数）'],
    ['paid', '50.01', '每码实付不能高于面额（高于面额等于倒贴）'],
    ['multiplier', ' 1 ', { bonusMultiplier: 1 }],
    ['multiplier', '10', { bonusMultiplier: 10 }],
    ['multiplier', '1.00005', '赠送倍率需为数字（最多四位小数）'],
    ['multiplier', '0.9', '赠送倍率需在 1 到 10 之间（1 = 不赠送）'],
    ['multiplier', '10.5', '赠送倍率需在 1 到 10 之间（1 = 不赠送）'],
  ] as const)('as %s "%s", at a face value of 50', (mode, text, expected) => {
    const { price, fault } = { price: undefined, ...rechargeCodePriceRule(50, mode, text) }
    expect(fault ?? price).toEqual(expected)
  })

  it.each([
    ['52', 'paid', '50', '1.04'],
    ['50', 'paid', '30', '1.6667'],
    ['50', 'multiplier', '1.04', '48.08'],
    ['52', 'multiplier', '1.04', '50.00'],
    ['', 'paid', '50', ''],
    ['50', 'multiplier', '0', ''],
    ['50', 'multiplier', 'x', ''],
  ] as const)('of face value "%s" follows from %s "%s": "%s"', (face, mode, text, derived) => {
    expect(derivePriceField(face, mode, text)).toBe(derived)
  })
})

describe('the form for new codes', () => {
  it.each([
    ['2026-01-15', '2026-07-15'],
    ['2026-08-31', '2027-03-03'],
    ['2027-08-31', '2028-03-02'],
  ])('opened on %s proposes %s', (today, expiry) => {
    expect(openNewCodesForm(Date.parse(`${today}T12:00:00+08:00`)).expiry).toBe(expiry)
  })

  const form: NewCodesForm = { ...openNewCodesForm(), expiry: '2026-06-30' }

  it('asks for codes that last to the end of the day, without what was left empty', () => {
    expect(readNewCodesForm({ ...form, note: '  ' })).toEqual({
      input: { amountMicrounits: 50_000_000, quantity: 10, expiresAt: '2026-06-30T15:59:59.999Z' },
    })
  })

  const quantityFault = '数量需为 1–1000 的整数'
  const dayFault = '「有效期至」日期格式不对（需 YYYY-MM-DD），请重新选择'
  it.each<[Partial<NewCodesForm>, string | undefined]>([
    [{ face: '0' }, '请输入大于 0 的面额（元，最多两位小数）'],
    [{ quantity: '1000' }, undefined],
    [{ quantity: '1001' }, quantityFault],
    [{ quantity: '1.5' }, quantityFault],
    [{ quantity: '' }, quantityFault],
    [{ expiry: '' }, '请选择有效期'],
    [{ expiry: '', isExpiryIncomplete: true }, dayFault],
    [{ expiry: '2026-02-30' }, dayFault],
  ])('with %j says: %s', (change, fault) => {
    expect(readNewCodesForm({ ...form, ...change }).fault).toBe(fault)
  })
})
