import { useApi } from '../../../core/contexts'
import { useI18n } from '../../../core/i18n/LanguageProvider'
import { useBalanceNews } from '../../../shell/kit/data/balanceNews'
import { useAsyncResource } from '../../../shell/kit/data/useAsyncResource'
import { routeHref } from '../../../shell/kit/routing/route'
import { Banner } from '../../../shell/kit/ui'

/** Points to an order from before a reload, or of another tab, so that nobody pays twice for one top-up. */
export function EarlierOrder({ from }: { readonly from: string | null }) {
  const { t } = useI18n()
  const api = useApi()
  const { data, reload } = useAsyncResource(() => api.wallet.rechargeOrders({ status: 'pending' }), [api], {
    keepDataOnError: true,
  })
  useBalanceNews(reload)
  const latest = data?.items[0]
  if (!latest) return null
  return (
    <Banner tone="warn" action={<a href={routeHref('/wallet/orders', { from })}>{t('查看')}</a>}>
      {t('还有一笔没付完的订单')} · {latest.displayPaid}
    </Banner>
  )
}
