import { useI18n } from '../../core/i18n/LanguageProvider'
import { routeHref } from '../../shell/kit/routing/route'
import { Banner } from '../../shell/kit/ui'

interface LowBalanceBannerProps {
  /** Shown as it is. */
  readonly text: string
  /** The studio that the wallet leads back to. */
  readonly from: 'images' | 'videos'
}

/** The balance does not suffice, and the way to the wallet. */
export function LowBalanceBanner({ text, from }: LowBalanceBannerProps) {
  const { t } = useI18n()
  return (
    <Banner tone="danger" action={<a href={routeHref('/wallet', { from })}>{t('去钱包充值')}</a>}>
      {text}
    </Banner>
  )
}
