import type { RechargeChannelId } from '../../core/api/types'
import type { PriceChange } from './amounts'

/** An order of this visit, followed until it is paid or closed. */
export interface LocalRechargeOrder {
  readonly orderNo: string
  /** What was chosen for it. */
  readonly packageId: string
  readonly channelId: RechargeChannelId
  readonly paidLabel: string
  readonly creditLabel: string
  readonly payUrl: string
  /** The payment page could be opened. */
  readonly opened: boolean
  readonly priceChange: PriceChange | null
  /** Set aside among the unfinished orders; at most one order of a list is not. */
  readonly dismissed: boolean
}

/** In the order of creation. */
export type LocalRechargeOrders = readonly LocalRechargeOrder[]

export const firstActiveOrder = (list: LocalRechargeOrders): LocalRechargeOrder | null =>
  list.find(order => !order.dismissed) ?? null

export const dismissedOrders = (list: LocalRechargeOrders): LocalRechargeOrders =>
  list.filter(order => order.dismissed)

export const orderNumbers = (list: LocalRechargeOrders): string[] => list.map(order => order.orderNo)

/** Adds an order as the active one and sets every other aside. */
export const activateOrder = (list: LocalRechargeOrders, order: LocalRechargeOrder): LocalRechargeOrders => [
  ...removeOrderByNo(list, order.orderNo).map(other => withFlag(other, 'dismissed', true)),
  withFlag(order, 'dismissed', false),
]

/** Makes an order of the list the active one again. */
export const focusOrder = (list: LocalRechargeOrders, orderNo: string): LocalRechargeOrders =>
  list.some(order => order.orderNo === orderNo)
    ? mapOrders(list, order => withFlag(order, 'dismissed', order.orderNo !== orderNo))
    : list

export const dismissOrder = (list: LocalRechargeOrders, orderNo: string): LocalRechargeOrders =>
  mapOrders(list, order => (order.orderNo === orderNo ? withFlag(order, 'dismissed', true) : order))

export const setOrderOpened = (
  list: LocalRechargeOrders,
  orderNo: string,
  opened: boolean,
): LocalRechargeOrders =>
  mapOrders(list, order => (order.orderNo === orderNo ? withFlag(order, 'opened', opened) : order))

export function removeOrderByNo(list: LocalRechargeOrders, orderNo: string): LocalRechargeOrders {
  const kept = list.filter(order => order.orderNo !== orderNo)
  return kept.length === list.length ? list : kept
}

export interface RechargeViewState {
  /** Whether packages and waiting orders are shown. */
  readonly rechargeBlock: boolean
  /** Orders that can still be paid, which the card of a paid order warns about. */
  readonly unpaidOrderNos: readonly string[]
}

export const rechargeViewState = (
  paidResultShown: boolean,
  list: LocalRechargeOrders,
): RechargeViewState => ({
  rechargeBlock: !paidResultShown || list.length > 0,
  unpaidOrderNos: paidResultShown ? orderNumbers(list) : [],
})

/** Which orders to begin and to stop following; one that was given up waits until the user asks again. */
export const diffPolledOrders = (
  wanted: readonly string[],
  polling: readonly string[],
  givenUp: readonly string[],
): { start: string[]; stop: string[] } => ({
  start: wanted.filter(orderNo => !polling.includes(orderNo) && !givenUp.includes(orderNo)),
  stop: polling.filter(orderNo => !wanted.includes(orderNo)),
})

function withFlag(
  order: LocalRechargeOrder,
  flag: 'dismissed' | 'opened',
  value: boolean,
): LocalRechargeOrder {
  return order[flag] === value ? order : { ...order, [flag]: value }
}

/** The same list when no order changed, so that nothing is drawn anew. */
function mapOrders(
  list: LocalRechargeOrders,
  change: (order: LocalRechargeOrder) => LocalRechargeOrder,
): LocalRechargeOrders {
  const changed = list.map(change)
  return changed.every((order, index) => order === list[index]) ? list : changed
}
