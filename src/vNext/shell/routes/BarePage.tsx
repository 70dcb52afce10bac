import type { ReactNode } from 'react'
import { useI18n } from '../../core/i18n/LanguageProvider'
import { backTargetFor } from '../kit/routing/backTarget'
import { pageTitleFor } from '../kit/routing/routeInfo'
import { useHashRoute } from '../kit/routing/useHashRoute'
import { PageHeader, Screen } from '../kit/ui'

/** The title of the page that belongs here, the way back, and what there is to say instead of it. */
export function BarePage({ children }: { children: ReactNode }) {
  const { t } = useI18n()
  const { path, query } = useHashRoute()
  const title = t(pageTitleFor(path) ?? '栖川')
  const back = backTargetFor(path, query)
  return <Screen header={<PageHeader title={title} {...(back !== null && { back })} />}>{children}</Screen>
}
