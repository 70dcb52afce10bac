import { createStore, type StoreApi } from 'zustand/vanilla'
import type { RechargeOrderState, Wallet } from '../../../core/api/types'
import {
  activateOrder,
  diffPolledOrders,
  dismissOrder,
  firstActiveOrder,
  focusOrder,
  type LocalRechargeOrder,
  type LocalRechargeOrders,
  orderNumbers,
  removeOrderByNo,
  setOrderOpened,
} from '../../recharge/localOrders'
import { createPayStatusPoller, type IntervalHost } from '../../recharge/payPolling'

export interface OrderDeskState {
  readonly orders: LocalRechargeOrders
  /** Orders that were asked about in vain, until the user wants to wait on. */
  readonly givenUp: readonly string[]
  /** The balance that the last payment made. */
  readonly paidWallet: Wallet | null
  /** The order that the user was waiting for can no longer be paid. */
  readonly wasClosed: boolean
}

interface OrderDeskOptions {
  readonly ask: (orderNo: string) => Promise<RechargeOrderState>
  readonly onCredited: () => void
  /** Those that were followed before the page was loaded again. */
  readonly earlier?: LocalRechargeOrders
  readonly timers?: IntervalHost
}

/** The orders of one visit: each is followed until it is paid, closed or given up, set aside or not. */
export interface OrderDesk {
  readonly store: StoreApi<OrderDeskState>
  /** Follows the orders until the returned function is called. */
  open(): () => void
  add(order: LocalRechargeOrder): void
  setAside(orderNo: string): void
  /** Makes an order the one that is waited for, and asks about it anew where that had been given up. */
  waitOn(orderNo: string): void
  /** The payment page was opened once more, or blocked. */
  reopened(orderNo: string, opened: boolean): void
  /** Whoever comes back may have paid: orders that were given up meanwhile are asked about again. */
  cameBack(): void
  /** Puts the result of the last payment away. */
  dismissResult(): void
  forgetClosed(): void
}

export function createOrderDesk({ ask, onCredited, earlier = [], timers }: OrderDeskOptions): OrderDesk {
  const store = createStore<OrderDeskState>(() => ({
    orders: earlier,
    givenUp: [],
    paidWallet: null,
    wasClosed: false,
  }))
  // Filled by the answer that says "paid", taken when the poller has settled the order.
  const wallets = new Map<string, Wallet>()

  const poller = createPayStatusPoller({
    probe: async orderNo => {
      const { status, wallet } = await ask(orderNo)
      if (status === 'expired' || status === 'canceled') close(orderNo)
      // Money that is not in the balance yet has not arrived.
      if (status !== 'paid' || !wallet) return false
      wallets.set(orderNo, wallet)
      return true
    },
    onPaid: orderNo => {
      change(({ orders, givenUp, paidWallet }) => ({
        orders: removeOrderByNo(orders, orderNo),
        givenUp: without(givenUp, orderNo),
        paidWallet: wallets.get(orderNo) ?? paidWallet,
      }))
      wallets.delete(orderNo)
      onCredited()
    },
    onGiveUp: orderNo => change(({ givenUp }) => ({ givenUp: [...without(givenUp, orderNo), orderNo] })),
    ...(timers && { timers }),
  })

  function change(next: (state: OrderDeskState) => Partial<OrderDeskState>) {
    store.setState(next)
    follow()
  }

  function follow() {
    const { orders, givenUp } = store.getState()
    const { start, stop } = diffPolledOrders(orderNumbers(orders), poller.polling(), givenUp)
    stop.forEach(poller.stop)
    start.forEach(poller.start)
  }

  function close(orderNo: string) {
    change(({ orders, wasClosed }) => ({
      orders: removeOrderByNo(orders, orderNo),
      wasClosed: wasClosed || firstActiveOrder(orders)?.orderNo === orderNo,
    }))
  }

  return {
    store,
    open: () => {
      poller.resume()
      follow()
      return poller.suspend
    },
    add: order => change(({ orders }) => ({ orders: activateOrder(orders, order), wasClosed: false })),
    setAside: orderNo => change(({ orders }) => ({ orders: dismissOrder(orders, orderNo) })),
    waitOn: orderNo =>
      change(({ orders, givenUp }) => ({
        wasClosed: false,
        orders: focusOrder(orders, orderNo),
        givenUp: without(givenUp, orderNo),
      })),
    reopened: (orderNo, opened) =>
      change(({ orders, givenUp }) => ({
        orders: setOrderOpened(orders, orderNo, opened),
        givenUp: without(givenUp, orderNo),
      })),
    cameBack: () => change(() => ({ givenUp: [] })),
    dismissResult: () => change(() => ({ paidWallet: null, wasClosed: false })),
    forgetClosed: () => change(() => ({ wasClosed: false })),
  }
}

const without = (orderNos: readonly string[], orderNo: string) => orderNos.filter(known => known !== orderNo)
