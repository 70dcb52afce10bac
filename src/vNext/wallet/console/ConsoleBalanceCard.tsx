import type { Wallet } from '../../core/api/types'
import { useI18n } from '../../core/i18n/LanguageProvider'
import { formatMoney } from '../../shell/kit/format'
import { routeHref } from '../../shell/kit/routing/route'
import { Amount, AppGlyph } from '../../shell/kit/ui'
import './consoleBalance.css'

export function ConsoleBalanceCard({ wallet }: { wallet: Wallet }) {
  const { t } = useI18n()
  const { displayAvailable, availableMicrounits, reservedMicrounits, lifetimeSpentMicrounits } = wallet
  return (
    <section className="qc-hero qc-console-balance" aria-label={t('账户余额')}>
      <AppGlyph size={150} dot="gold" />
      <p className="qc-hero-label">{t('可用余额')}</p>
      <Amount>{displayAvailable || formatMoney(availableMicrounits)}</Amount>
      <p className="qc-console-balance-foot">
        {t('预留中')} {formatMoney(reservedMicrounits)} · {t('累计消费')}{' '}
        {formatMoney(lifetimeSpentMicrounits)}
      </p>
      <p className="qc-console-balance-links">
        <a href={routeHref('/wallet')}>{t('充值')}</a>
        <a href={routeHref('/wallet/transactions')}>{t('明细')}</a>
      </p>
    </section>
  )
}
