import { expect, it } from 'vitest'
import {
  activateOrder,
  diffPolledOrders,
  dismissedOrders,
  dismissOrder,
  firstActiveOrder,
  focusOrder,
  type LocalRechargeOrder,
  orderNumbers,
  rechargeViewState,
  removeOrderByNo,
  setOrderOpened,
} from './localOrders'

const order = (orderNo: string, dismissed = false): LocalRechargeOrder => ({
  orderNo,
  packageId: 'pkg_30',
  channelId: 'xunhu',
  paidLabel: '¥30',
  creditLabel: '¥33.00',
  payUrl: `https://pay.example/${orderNo}`,
  opened: true,
  priceChange: null,
  dismissed,
})
const list = [order('a', true), order('b', true), order('c')]

it('keeps one active order, the newest last', () => {
  const next = activateOrder(list, { ...order('a', true), paidLabel: '¥50' })
  expect(orderNumbers(next)).toEqual(['b', 'c', 'a'])
  expect(orderNumbers(dismissedOrders(next))).toEqual(['b', 'c'])
  expect(firstActiveOrder(next)).toMatchObject({ orderNo: 'a', paidLabel: '¥50' })
})

it('brings an unfinished order back in its place', () => {
  const next = focusOrder(list, 'a')
  expect(next.map(({ orderNo, dismissed }) => [orderNo, dismissed])).toEqual([
    ['a', false],
    ['b', true],
    ['c', true],
  ])
  expect(next[1]).toBe(list[1])
})

it('changes the one order that is meant', () => {
  expect(firstActiveOrder(dismissOrder(list, 'c'))).toBeNull()
  expect(setOrderOpened(list, 'b', false).map(({ opened }) => opened)).toEqual([true, false, true])
  expect(orderNumbers(removeOrderByNo(list, 'b'))).toEqual(['a', 'c'])
})

it('answers the same list when nothing changes', () => {
  expect(focusOrder(list, 'unknown')).toBe(list)
  expect(focusOrder(list, 'c')).toBe(list)
  expect(dismissOrder(list, 'a')).toBe(list)
  expect(setOrderOpened(list, 'a', true)).toBe(list)
  expect(removeOrderByNo(list, 'unknown')).toBe(list)
})

it('warns of unpaid orders beside a paid one', () => {
  expect(rechargeViewState(true, list)).toEqual({ rechargeBlock: true, unpaidOrderNos: ['a', 'b', 'c'] })
  expect(rechargeViewState(true, [])).toEqual({ rechargeBlock: false, unpaidOrderNos: [] })
  expect(rechargeViewState(false, list)).toEqual({ rechargeBlock: true, unpaidOrderNos: [] })
})

it('follows new orders, leaves removed ones and never resumes one given up', () => {
  expect(diffPolledOrders(['a', 'b', 'c'], ['b', 'gone'], ['c'])).toEqual({ start: ['a'], stop: ['gone'] })
})
