import { useRef } from 'react'
import type { RechargeChannelId, RechargePackage } from '../../../core/api/types'
import { useApi } from '../../../core/contexts'
import { type ApiError, createApiError } from '../../../core/errors'
import { useI18n } from '../../../core/i18n/LanguageProvider'
import { useAction } from '../../../shell/data/useAction'
import { checkPriceChange } from '../../recharge/amounts'
import { askForPayPage } from '../../recharge/payWindow'
import type { OrderDesk, OrderDeskState } from './orderDesk'

interface Purchase {
  readonly pack: RechargePackage
  readonly channel: RechargeChannelId
}

export interface Payment {
  /** Call it inside the press: the payment page needs a window. */
  readonly start: (purchase: Purchase) => void
  readonly busy: boolean
  readonly error: ApiError | null
  readonly clearError: () => void
}

/** Places an order, shows its payment page and hands the order to the desk. */
export function usePayment(desk: OrderDesk, { wasClosed }: OrderDeskState): Payment {
  const { t } = useI18n()
  const api = useApi()
  // A channel that failed has spoilt its order: the next attempt must be another one.
  const spoilt = useRef(0)
  const order = useAction({
    send: ({ pack, channel }: Purchase, key) =>
      askForPayPage(() => api.wallet.createRechargeOrder({ packageId: pack.id, channel }, key)),
    key: { name: 'recharge-order', life: 'success' },
    targetOf: ({ pack, channel }) => `${pack.id}:${channel}:${spoilt.current}`,
    onDone: (created, { pack }) => {
      const { orderNo, payUrl, opened } = created
      desk.add({ orderNo, payUrl, opened, ...checkPriceChange(created, pack), dismissed: false })
    },
    onFail: ({ code }) => {
      if (code === 'CHANNEL_ERROR') spoilt.current += 1
      return false
    },
    inline: true,
  })
  const closed = wasClosed
    ? createApiError({ code: 'ORDER_CLOSED', message: t('订单已关闭，请重新下单') })
    : null
  return {
    start: purchase => {
      desk.forgetClosed()
      order.run(purchase)
    },
    busy: order.busy,
    error: order.error ?? closed,
    clearError: () => {
      desk.forgetClosed()
      order.clearError()
    },
  }
}
