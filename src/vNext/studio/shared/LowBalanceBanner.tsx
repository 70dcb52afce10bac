import type { Wallet } from '../../core/api/types'
import { useI18n } from '../../core/i18n/LanguageProvider'
import { routeHref } from '../../shell/kit/routing/route'
import { Banner } from '../../shell/kit/ui'

interface LowBalanceBannerProps {
  /** What the backend said when it refused, as long as that counts. */
  readonly refusal: string | null
  /** What is said as long as the known balance is below the cost. */
  readonly warning: string
  readonly cost: number
  readonly wallet: Wallet | null | undefined
  /** The studio that the wallet leads back to. */
  readonly from: 'images' | 'videos'
}

/** Stands while the balance does not suffice, with the way to the wallet. */
export function LowBalanceBanner({ refusal, warning, cost, wallet, from }: LowBalanceBannerProps) {
  const { t } = useI18n()
  const available = wallet?.availableMicrounits
  const isShort = available !== undefined && available < cost
  const text = refusal ?? (isShort && warning)
  if (!text) return null
  return (
    <Banner tone="danger" action={<a href={routeHref('/wallet', { from })}>{t('去钱包充值')}</a>}>
      {text}
    </Banner>
  )
}
