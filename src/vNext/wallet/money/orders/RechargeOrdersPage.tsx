import { useCallback, useEffect, useState } from 'react'
import type { RechargeOrder, RechargeOrderStatus } from '../../../core/api/types'
import { useApi, useSession } from '../../../core/contexts'
import { useI18n } from '../../../core/i18n/LanguageProvider'
import { purgePageCaches } from '../../../core/storage/caches'
import { useAction } from '../../../shell/data/useAction'
import { useLatest } from '../../../shell/data/useLatest'
import { useHashRoute } from '../../../shell/routing/useHashRoute'
import { Choice, FilterRow, PageHeader, Screen, StateBlock, useToast } from '../../../shell/ui'
import { isOrderStale, ORDER_STATUS_FILTERS, rechargeOrderErrorInfo } from '../../recharge/orders'
import { createPayStatusPoller } from '../../recharge/payPolling'
import { askForPayPage } from '../../recharge/payWindow'
import { HistoryList } from '../HistoryList'
import { RechargeOrderRow } from './RechargeOrderRow'

const idOf = ({ orderNo }: RechargeOrder) => orderNo

/** Every order placed online; those not paid yet can be paid from here. */
export function RechargeOrdersPage() {
  const { t } = useI18n()
  const api = useApi()
  const from = useHashRoute().query.get('from')
  const [status, setStatus] = useState<RechargeOrderStatus | ''>('')
  const [revision, setRevision] = useState(0)
  const reload = useCallback(() => setRevision(count => count + 1), [])
  const payAgain = usePayAgain(reload)

  return (
    <Screen
      width="narrow"
      header={<PageHeader title={t('充值记录')} back="/wallet" from={from} backLabel="返回钱包" />}
    >
      <FilterRow label={t('按状态筛选')}>
        {ORDER_STATUS_FILTERS.map(({ id, label }) => (
          <Choice key={id} active={id === status} onClick={() => setStatus(id)}>
            {t(label)}
          </Choice>
        ))}
      </FilterRow>
      <HistoryList
        key={status}
        label={t('充值记录')}
        cacheKey={status ? null : 'wallet.orders.first'}
        load={cursor => api.wallet.rechargeOrders({ ...(status && { status }), ...(cursor && { cursor }) })}
        dependencies={[api, revision]}
        idOf={idOf}
        row={order => (
          <RechargeOrderRow
            key={order.orderNo}
            order={order}
            busy={payAgain.busyTarget === order.orderNo}
            onRepay={payAgain.run}
          />
        )}
        rowHeight={78}
        skeletonRows={5}
        empty={
          <StateBlock
            title={t(status ? '没有匹配的订单' : '还没有充值记录')}
            hint={t(status ? '换一个筛选条件试试' : '在线充值后，每一笔订单都会留在这里')}
          />
        }
      />
    </Screen>
  )
}

/** Opens the payment page of an older order and follows the order from then on. */
function usePayAgain(onChanged: () => void) {
  const { t } = useI18n()
  const api = useApi()
  const toast = useToast()
  const userId = useSession().user?.id
  const latest = useLatest({
    ask: api.wallet.rechargeOrder,
    onPaid: () => {
      toast(t('充值到账，余额已更新'))
      purgePageCaches(userId)
      onChanged()
    },
  })
  const [poller] = useState(() =>
    createPayStatusPoller({
      probe: async orderNo => (await latest.current.ask(orderNo)).status === 'paid',
      onPaid: () => latest.current.onPaid(),
    }),
  )
  useEffect(() => {
    poller.resume()
    return poller.suspend
  }, [poller])

  return useAction({
    send: ({ orderNo }: RechargeOrder) => askForPayPage(() => api.wallet.rechargeOrderPayment(orderNo)),
    targetOf: idOf,
    onDone: (payment, { orderNo }) => {
      if (!payment.opened) toast(t('浏览器拦住了新窗口，请允许本站弹出窗口后重试'))
      else if (isOrderStale(payment)) toast(t('这个支付链接可能已经失效，打不开就回充值页重新下单'))
      poller.start(orderNo)
    },
    onFail: ({ code }) => {
      const { message, reorder } = rechargeOrderErrorInfo(code)
      if (reorder) onChanged()
      if (message) toast(t(message))
      return message !== ''
    },
  })
}
