import { expect, it } from 'vitest'
import { ledgerTypeInfo } from '../money/ledger/ledgerTypes'
import { canRepayOrder, orderStatusText, rechargeOrderErrorInfo } from './orders'

it.each([
  ['pending', '待支付', true],
  ['paid', '已到账', false],
  ['expired', '已过期', true],
  ['canceled', '已关闭', false],
] as const)('an order that is %s reads %s', (status, text, payable) => {
  expect(orderStatusText(status)).toBe(text)
  expect(canRepayOrder({ status, canRepay: true })).toBe(payable)
  expect(canRepayOrder({ status, canRepay: false })).toBe(false)
})

it('has its own words only for the errors of an order', () => {
  expect(rechargeOrderErrorInfo('RECHARGE_ORDER_NOT_PAYABLE')).toEqual({
    message: '这笔订单已经不能支付了，请刷新查看最新状态',
    reorder: true,
  })
  expect(rechargeOrderErrorInfo('RATE_LIMITED')).toEqual({ message: '', reorder: false })
})

it('names ledger entries of types that it does not know', () => {
  const adjustment = ledgerTypeInfo('adjustment')
  expect(adjustment.label).toBe('人工调账')
  for (const type of ['cashback', 'constructor']) {
    expect(ledgerTypeInfo(type)).toEqual({ label: '其他', icon: adjustment.icon })
  }
})
