import { useCallback, useState } from 'react'
import type { RechargeOrder, RechargeOrderStatus } from '../../../core/api/types'
import { useApi } from '../../../core/contexts'
import { useI18n } from '../../../core/i18n/LanguageProvider'
import { onlyReading } from '../../../shell/kit/data/doubt'
import { useAction } from '../../../shell/kit/data/useAction'
import { useKept } from '../../../shell/kit/data/useKept'
import { backTargetFor } from '../../../shell/kit/routing/backTarget'
import { useHashRoute } from '../../../shell/kit/routing/useHashRoute'
import { Choice, FilterRow, PageHeader, Screen, StateBlock, useToast } from '../../../shell/kit/ui'
import { isOrderStale, ORDER_STATUS_FILTERS, rechargeOrderErrorInfo } from '../../recharge/orders'
import { askForPayPage, payPageFailure } from '../../recharge/payWindow'
import { HistoryList } from '../HistoryList'
import { RechargeOrderRow } from './RechargeOrderRow'
import { useFollowedOrders } from './useFollowedOrders'

const idOf = ({ orderNo }: RechargeOrder) => orderNo

/** Every order placed online; those not paid yet can be paid from here. */
export function RechargeOrdersPage() {
  const { t } = useI18n()
  const api = useApi()
  const { path, query } = useHashRoute()
  const isFromLedger = backTargetFor(path, query) === '/wallet/transactions'
  const [status, setStatus] = useKept<RechargeOrderStatus | ''>('status', '')
  const [revision, setRevision] = useState(0)
  const reload = useCallback(() => setRevision(count => count + 1), [])
  const { follow, followNew } = useFollowedOrders(reload)
  const payAgain = usePayAgain(follow, reload)
  const load = async (cursor?: string) => {
    const page = await api.wallet.rechargeOrders({ ...(status && { status }), ...(cursor && { cursor }) })
    followNew(page.items)
    return page
  }

  return (
    <Screen
      width="narrow"
      header={
        <PageHeader
          title={t('充值记录')}
          {...(isFromLedger
            ? { back: '/wallet/transactions' }
            : { back: '/wallet', from: query.get('from'), backLabel: '返回钱包' })}
        />
      }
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
        load={load}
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
function usePayAgain(follow: (orderNo: string) => void, onChanged: () => void) {
  const { t } = useI18n()
  const api = useApi()
  const toast = useToast()
  const tellFailure = () => toast(t(payPageFailure()))
  return useAction({
    send: ({ orderNo }: RechargeOrder) =>
      askForPayPage(() => onlyReading(api.wallet.rechargeOrderPayment(orderNo)), tellFailure),
    targetOf: idOf,
    onDone: (payment, { orderNo }) => {
      if (!payment.opened) tellFailure()
      else if (isOrderStale(payment)) toast(t('这个支付链接可能已经失效，打不开就回充值页重新下单'))
      follow(orderNo)
    },
    onFail: ({ code }) => {
      const { message, reorder } = rechargeOrderErrorInfo(code)
      if (reorder) onChanged()
      if (message) toast(t(message))
      return message !== ''
    },
  })
}
