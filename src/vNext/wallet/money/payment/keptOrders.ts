import { accountDataKey } from '../../../core/storage/keys'
import { unfinishedStorage } from '../../../core/storage/safe'
import { keepSent, readSent } from '../../../shell/kit/data/submissionKey'
import type { LocalRechargeOrder, LocalRechargeOrders } from '../../recharge/localOrders'

const ordersKey = (userId: string) => accountDataKey(userId, 'rechargeOrders')

/** The orders that the page followed before it went away: phones drop it while its user pays elsewhere. */
export function readKeptOrders(userId: string): LocalRechargeOrders {
  const { orders } = readSent(ordersKey(userId))
  return Array.isArray(orders) ? orders.filter(isOrder) : []
}

export function keepOrders(userId: string, orders: LocalRechargeOrders): void {
  if (orders.length > 0) keepSent(ordersKey(userId), { orders })
  else unfinishedStorage.remove(ordersKey(userId))
}

const isOrder = (value: unknown): value is LocalRechargeOrder =>
  typeof value === 'object' && value !== null && 'orderNo' in value && typeof value.orderNo === 'string'
