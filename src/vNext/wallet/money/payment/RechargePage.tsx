import { useApi } from '../../../core/contexts'
import { getNativePlatform, isNativeApp } from '../../../core/device/platform'
import { useI18n } from '../../../core/i18n/LanguageProvider'
import { useCachedResource } from '../../../shell/kit/data/useCachedResource'
import { useHashRoute } from '../../../shell/kit/routing/useHashRoute'
import { CacheStatus, Loaded, PageHeader, Screen, Skeleton } from '../../../shell/kit/ui'
import { rechargeViewState } from '../../recharge/localOrders'
import { ShopPickupCards } from '../shop/ShopPickupCards'
import { CodeRechargeCard } from './CodeRechargeCard'
import { OnlineRecharge } from './OnlineRecharge'
import { RechargeSuccessCard } from './RechargeSuccessCard'
import './rechargePage.css'
import { useOrderDesk } from './useOrderDesk'
import { usePurchase } from './usePurchase'

/** Tops the balance up: online where that is offered, else with a code from the outside shop. */
export function RechargePage() {
  const { t } = useI18n()
  const api = useApi()
  const from = useHashRoute().query.get('from')
  const options = useCachedResource('recharge-options', api.wallet.rechargeOptions, [api])
  const { desk, state } = useOrderDesk()
  // Not where it is drawn: an order may still be on its way when another one is paid and hides the form.
  const purchase = usePurchase(options.data, desk, state)
  const { paidWallet } = state
  const { rechargeBlock, unpaidOrderNos } = rechargeViewState(paidWallet !== null, state.orders)

  return (
    <Screen
      split={options.status !== 'error'}
      header={
        <PageHeader
          title={t('充值')}
          back="/wallet"
          from={from}
          // Up here its coming and going moves nothing that is about to be pressed.
          actions={options.refreshing && <CacheStatus state={options} />}
        />
      }
    >
      <div className="qc-paytop">
        {options.refreshError && (
          <CacheStatus
            state={options}
            onRetry={options.refresh}
            errorText={t('刷新失败，档位与价格可能不是最新的')}
          />
        )}
        {isNativeApp() && <ShopPickupCards />}
        {paidWallet && (
          <RechargeSuccessCard
            wallet={paidWallet}
            unpaidOrderNos={unpaidOrderNos}
            onAgain={desk.dismissResult}
          />
        )}
      </div>
      <Loaded state={options} skeleton={<RechargeSkeleton />} noticeless>
        {({ channels }) => {
          // Apple forbids other ways to pay inside an app.
          const isOffered = channels.length > 0 && getNativePlatform() !== 'ios-app'
          if (!isOffered) return !paidWallet && <CodeRechargeCard from={from} />
          return rechargeBlock && <OnlineRecharge purchase={purchase} desk={desk} state={state} from={from} />
        }}
      </Loaded>
    </Screen>
  )
}

function RechargeSkeleton() {
  const { t } = useI18n()
  return (
    <div className="qc-stack" role="status" aria-label={t('加载中')}>
      <Skeleton height={150} radius={16} />
      <Skeleton height={120} radius={16} />
      <Skeleton height={44} radius={12} />
    </div>
  )
}
