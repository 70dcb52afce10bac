import type { Wallet } from '../../../core/api/types'
import { useI18n } from '../../../core/i18n/LanguageProvider'
import { formatBalance, formatDateTime, formatMoney } from '../../../shell/kit/format'
import { Amount, AppGlyph } from '../../../shell/kit/ui'
import './balanceCard.css'

export function BalanceCard({ wallet }: { readonly wallet: Wallet }) {
  const { t } = useI18n()
  return (
    <section className="qc-hero qc-balance" aria-label={t('账户余额')}>
      <AppGlyph size={172} dot="gold" />
      <p className="qc-hero-label">
        {t('可用余额')}
        <small>{t('更新于 {time}', { time: formatDateTime(wallet.updatedAt) })}</small>
      </p>
      <Amount>{formatBalance(wallet.availableMicrounits)}</Amount>
      <dl>
        <div>
          <dt>{t('预留中')}</dt>
          <dd>{formatMoney(wallet.reservedMicrounits)}</dd>
        </div>
        <div>
          <dt>{t('累计消费')}</dt>
          <dd>{formatMoney(wallet.lifetimeSpentMicrounits)}</dd>
        </div>
      </dl>
    </section>
  )
}
