import { ChartNoAxesColumn, KeyRound, ScrollText } from 'lucide-react'
import { useI18n } from '../../../core/i18n/LanguageProvider'
import { routeHref } from '../../../shell/kit/routing/route'
import { SpotlightDot } from '../../../shell/kit/ui'
import './walletLinks.css'

/** What else belongs to money. */
export function WalletLinks({ from }: { readonly from: string | null }) {
  const { t } = useI18n()
  return (
    <nav className="qc-walletlinks" aria-label={t('钱包相关入口')}>
      <a href={routeHref('/wallet/transactions', { from })}>
        <ScrollText size={20} className="qc-icon" />
        {t('资金流水')}
      </a>
      <a href={routeHref('/usage', { from: 'wallet' })}>
        <ChartNoAxesColumn size={20} className="qc-icon" />
        {t('用量统计')}
      </a>
      <a href={routeHref('/keys', { from: 'wallet' })}>
        <KeyRound size={20} className="qc-icon" />
        <span>
          {t('API Key')}
          <SpotlightDot feature="apikeys-redesign" />
        </span>
      </a>
    </nav>
  )
}
