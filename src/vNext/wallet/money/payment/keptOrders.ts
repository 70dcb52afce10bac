import { accountDataKey } from '../../../core/storage/keys'
import { tabStorage } from '../../../core/storage/safe'
import type { LocalRechargeOrder, LocalRechargeOrders } from '../../recharge/localOrders'

const ordersKey = (userId: string) => accountDataKey(userId, 'rechargeOrders')

/** The orders that the page followed before it was loaded again: phones drop it while its user pays elsewhere. */
export function readKeptOrders(userId: string): LocalRechargeOrders {
  const kept = tabStorage.getJson(ordersKey(userId))
  return Array.isArray(kept) ? kept.filter(isOrder) : []
}

export function keepOrders(userId: string, orders: LocalRechargeOrders): void {
  if (orders.length > 0) tabStorage.setJson(ordersKey(userId), orders)
  else tabStorage.remove(ordersKey(userId))
}

const isOrder = (value: unknown): value is LocalRechargeOrder =>
  typeof value === 'object' && value !== null && 'orderNo' in value && typeof value.orderNo === 'string'
