import { type ComponentProps, useId } from 'react'
import { useI18n } from '../../core/i18n/LanguageProvider'
import { formatMoney } from '../../shell/kit/format'
import { BusyButton } from '../../shell/kit/ui'
import './studioForm.css'

export interface PricedButtonProps extends ComponentProps<typeof BusyButton> {
  /** What the press will spend, as far as it is known before; nothing is said of 0. */
  readonly cost: number
}

/** A main button, and beside it the sum that it spends. */
export function PricedButton({ cost, ...button }: PricedButtonProps) {
  const { t } = useI18n()
  const costId = useId()
  return (
    <div className="qc-studio-press">
      {cost > 0 && (
        <p id={costId}>
          <small>{t('预计')}</small> {formatMoney(cost)}
        </p>
      )}
      <BusyButton block variant="primary" aria-describedby={cost > 0 ? costId : undefined} {...button} />
    </div>
  )
}
