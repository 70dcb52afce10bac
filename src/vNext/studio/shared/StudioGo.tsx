import type { ReactNode } from 'react'
import { useFocusAgain } from '../../shell/kit/ui'
import { PricedButton, type PricedButtonProps } from './PricedButton'
import './studioForm.css'

interface StudioGoProps extends PricedButtonProps {
  /** Above the button and always in sight with it: why it waits, and what came of the last press. */
  readonly notices?: ReactNode
}

/** The main button of a studio, always within reach. */
export function StudioGo({ notices, ...button }: StudioGoProps) {
  return (
    <div className="qc-studio-go" {...useFocusAgain()}>
      {notices}
      <PricedButton {...button} />
    </div>
  )
}
