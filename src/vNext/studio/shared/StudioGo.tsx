import { type ReactNode, useRef } from 'react'
import { useFocusAgain } from '../../shell/kit/ui'
import { PricedButton, type PricedButtonProps } from './PricedButton'
import './studioForm.css'

interface StudioGoProps extends PricedButtonProps {
  /** Above the button and always in sight with it: why it waits, and what came of the last press. */
  readonly notices?: ReactNode
}

/** The main button of a studio, always within reach. */
export function StudioGo({ notices, ...button }: StudioGoProps) {
  const place = useRef<HTMLDivElement>(null)
  return (
    <div ref={place} tabIndex={-1} className="qc-studio-go" {...useFocusAgain(place)}>
      {notices}
      <PricedButton {...button} />
    </div>
  )
}
