import { useRef } from 'react'
import type {
  RechargeChannel,
  RechargeChannelId,
  RechargeOptions,
  RechargePackage,
} from '../../../core/api/types'
import { useApi } from '../../../core/contexts'
import { type ApiError, createApiError } from '../../../core/errors'
import { useI18n } from '../../../core/i18n/LanguageProvider'
import { useAction } from '../../../shell/kit/data/useAction'
import { checkPriceChange } from '../../recharge/amounts'
import { askForPayPage } from '../../recharge/payWindow'
import type { OrderDesk, OrderDeskState } from './orderDesk'
import { useOfferedId } from './useOfferedId'

/** What the user is about to buy, and how. */
export interface Purchase {
  readonly packages: readonly RechargePackage[]
  readonly channels: readonly RechargeChannel[]
  readonly packageId: string | null
  readonly channelId: RechargeChannelId | null
  readonly choosePackage: (id: string) => void
  readonly chooseChannel: (id: RechargeChannelId) => void
  /** Call it inside the press: the payment page needs a window. */
  readonly pay: () => void
  readonly isReady: boolean
  readonly busy: boolean
  readonly error: ApiError | null
}

interface Order {
  readonly pack: RechargePackage
  readonly channel: RechargeChannelId
}

const NO_OPTIONS: RechargeOptions = { packages: [], channels: [] }

/** Places an order, shows its payment page and hands the order to the desk. */
export function usePurchase(
  { packages, channels }: RechargeOptions = NO_OPTIONS,
  desk: OrderDesk,
  { wasClosed }: OrderDeskState,
): Purchase {
  const { t } = useI18n()
  const api = useApi()
  const [packageId, choosePackage] = useOfferedId('package', packages, 1)
  const [channelId, chooseChannel] = useOfferedId('channel', channels, 0)
  // A channel that failed has spoilt its order: the next attempt must be another one.
  const spoilt = useRef(0)
  const order = useAction({
    send: ({ pack, channel }: Order, key) =>
      askForPayPage(
        () => api.wallet.createRechargeOrder({ packageId: pack.id, channel }, key),
        ({ orderNo }) => desk.reopened(orderNo, false),
      ),
    key: { name: 'recharge-order', life: 'success' },
    targetOf: ({ pack, channel }) => `${pack.id}:${channel}:${spoilt.current}`,
    onDone: (created, { pack, channel }) => {
      const { orderNo, payUrl, opened } = created
      desk.add({
        ...{ orderNo, payUrl, opened, packageId: pack.id, channelId: channel },
        ...checkPriceChange(created, pack),
        dismissed: false,
      })
    },
    onFail: ({ code }) => {
      if (code === 'CHANNEL_ERROR') spoilt.current += 1
      return false
    },
    inline: true,
  })

  const pack = packages.find(({ id }) => id === packageId)
  const closed = wasClosed
    ? createApiError({ code: 'ORDER_CLOSED', message: t('订单已关闭，请重新下单') })
    : null
  const choosing =
    <Id>(choose: (id: Id) => void) =>
    (id: Id) => {
      choose(id)
      desk.forgetClosed()
      order.clearError()
    }
  return {
    packages,
    channels,
    packageId,
    channelId,
    choosePackage: choosing(choosePackage),
    chooseChannel: choosing(chooseChannel),
    pay: () => {
      if (!pack || !channelId) return
      desk.forgetClosed()
      order.run({ pack, channel: channelId })
    },
    isReady: pack !== undefined && channelId !== null,
    busy: order.busy,
    error: order.error ?? closed,
  }
}
