import type { CSSProperties } from 'react'
import type { Meter } from '../../../roleplay/stateBoard'
import { classes } from '../../../shell/kit/ui'

interface MeterBarProps {
  readonly meter: Meter
  /** How it moved: up above 0, down below. */
  readonly delta?: number | undefined
}

export function MeterBar({ meter, delta = 0 }: MeterBarProps) {
  const look = classes('tav-bar', delta > 0 && 'is-up', delta < 0 && 'is-down')
  return <i className={look} style={{ '--p': `${meter.pct}%` } as CSSProperties} />
}
