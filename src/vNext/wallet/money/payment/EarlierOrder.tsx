import { useApi } from '../../../core/contexts'
import { useI18n } from '../../../core/i18n/LanguageProvider'
import { useAsyncResource } from '../../../shell/data/useAsyncResource'
import { routeHref } from '../../../shell/routing/route'
import { Banner } from '../../../shell/ui'
import { type LocalRechargeOrders, orderNumbers } from '../../recharge/localOrders'
import { useBalanceNews } from '../balanceNews'

interface EarlierOrderProps {
  /** The orders of this visit, which the page shows itself. */
  readonly orders: LocalRechargeOrders
  readonly from: string | null
}

/** Points to an order from before a reload, or of another tab, so that nobody pays twice for one top-up. */
export function EarlierOrder({ orders, from }: EarlierOrderProps) {
  const { t } = useI18n()
  const api = useApi()
  const waiting = useAsyncResource(() => api.wallet.rechargeOrders({ status: 'pending' }), [api])
  useBalanceNews(waiting.reload)
  // While it is asked again, an order of the last answer may have been paid.
  const earlier =
    waiting.status === 'ready' &&
    waiting.data.items.find(({ orderNo }) => !orderNumbers(orders).includes(orderNo))
  if (!earlier) return null
  return (
    <Banner tone="warn" action={<a href={routeHref('/wallet/orders', { from })}>{t('查看')}</a>}>
      {t('还有一笔没付完的订单')} · {earlier.displayPaid}
    </Banner>
  )
}
