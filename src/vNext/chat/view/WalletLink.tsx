import { useMockScenario } from '../../core/contexts'
import { useI18n } from '../../core/i18n/LanguageProvider'
import { routeHref } from '../../shell/routing/route'

export function WalletLink() {
  const { t } = useI18n()
  const scenario = useMockScenario()
  return <a href={routeHref('/wallet', scenario, 'chat')}>{t('去钱包充值')}</a>
}
