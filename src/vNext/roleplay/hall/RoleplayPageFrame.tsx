import type { ReactNode } from 'react'
import { useI18n } from '../../core/i18n/LanguageProvider'
import { Screen, Spinner } from '../../shell/kit/ui'
import { BackToChat } from './BackToChat'
import './hall.css'

interface RoleplayPageFrameProps {
  readonly children: ReactNode
  /** Beside what scrolls. */
  readonly dialog?: ReactNode
}

export function RoleplayPageFrame({ children, dialog }: RoleplayPageFrameProps) {
  return (
    <Screen keep="hall" pageClassName="rp-hall" footer={dialog}>
      {children}
    </Screen>
  )
}

/** Instead of the halls: while they load, and where they are closed. */
export function HallDoorstep({ children }: { readonly children: ReactNode }) {
  const { t } = useI18n()
  return (
    <>
      <div className="rp-doorstep">
        <BackToChat />
        <h1 className="qc-sr">{t('剧本馆')}</h1>
      </div>
      {children}
    </>
  )
}

/** While there is nothing yet whose shape could be shown. */
export function HallSpinner() {
  return (
    <div className="rp-wait">
      <Spinner size={22} />
    </div>
  )
}
