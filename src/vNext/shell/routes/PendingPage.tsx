import { Sprout } from 'lucide-react'
import { useI18n } from '../../core/i18n/LanguageProvider'
import { backTargetFor } from '../routing/backTarget'
import { pageTitleFor } from '../routing/routeInfo'
import { useHashRoute } from '../routing/useHashRoute'
import { PageHeader, Screen, StateBlock } from '../ui'

/** Stands for a page whose area is still being built. */
export function PendingPage() {
  const { t } = useI18n()
  const { path, query } = useHashRoute()
  const title = t(pageTitleFor(path) ?? '栖川')
  const back = backTargetFor(path, query)
  return (
    <Screen header={<PageHeader title={title} {...(back !== null && { back })} />}>
      <StateBlock page icon={<Sprout size={24} className="qc-icon" />} title={t('敬请期待')} />
    </Screen>
  )
}
