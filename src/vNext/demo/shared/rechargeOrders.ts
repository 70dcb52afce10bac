import { DAY_MS } from '../engine/days'

/** An order as it is listed. After a day it shows as expired, but can still be paid and credited. */
export const listedOrder = <Order extends { status: string; createdAt: string }>(
  order: Order,
  now: number,
): Order =>
  order.status === 'pending' && now - Date.parse(order.createdAt) >= DAY_MS
    ? { ...order, status: 'expired' }
    : order
