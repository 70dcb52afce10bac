/*
 * Links to the wallet and tells that route the visitor came from chat.
 */
import { useI18n } from '../../core/i18n/LanguageProvider'
import { routeHref } from '../../shell/kit/routing/route'

export function WalletLink() {
  const { t } = useI18n()
  return <a href={routeHref('/wallet', { from: 'chat' })}>{t('去钱包充值')}</a>
}
