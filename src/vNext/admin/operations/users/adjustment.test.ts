import { expect, it } from 'vitest'
import { type AdjustMode, readAdjustment } from './adjustment'

const REASON = ' 内测体验金补发 '
const read = (mode: AdjustMode, amount: string, current = 3_200_000, reason = REASON) =>
  readAdjustment({ mode, amount, reason }, 'user-1', current)

it.each<[AdjustMode, string, number, number]>([
  ['delta', ' -5.5 ', 3_200_000, -5_500_000],
  ['delta', '0.29', 0, 290_000],
  ['set', '0', 3_200_000, -3_200_000],
  ['set', '0', -1_500_000, 1_500_000],
  ['set', '10', 1_234_567, 8_765_433],
])('posts for %s "%s" on a balance of %i exactly %i', (mode, amount, current, amountMicrounits) => {
  expect(read(mode, amount, current).input).toEqual({
    userId: 'user-1',
    amountMicrounits,
    reason: '内测体验金补发',
    ...(mode === 'set' && { expectedCurrentMicrounits: current }),
  })
})

const NO_DELTA = '请输入非 0 金额（元，最多两位小数），负数表示扣减'
const NO_TARGET = '请输入目标余额（元，不能为负，最多两位小数）'

it.each<[AdjustMode, string, string]>([
  ...['', '10.005', '1e3', '.5', '5.', '1,5', '-0', '0.00'].map((amount): [AdjustMode, string, string] => [
    'delta',
    amount,
    NO_DELTA,
  ]),
  ...['', '10.005', '-5', '5.'].map((amount): [AdjustMode, string, string] => ['set', amount, NO_TARGET]),
  ['set', '3.20', '目标余额与当前一致，无需调整'],
])('refuses %s "%s"', (mode, amount, fault) => {
  expect(read(mode, amount)).toEqual({ fault })
})

it('wants a reason of four characters, blanks not counted', () => {
  expect(read('delta', '1', 0, ' 三个字 ')).toEqual({ fault: '原因至少 4 个字（将写入审计日志）' })
})
