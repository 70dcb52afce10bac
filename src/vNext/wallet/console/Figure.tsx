import type { CSSProperties } from 'react'
import { formatDuration, NO_VALUE } from '../../shell/kit/format'
import './figure.css'

/** A number with its unit small behind it. Languages without a word for the unit have none. */
export function Figure({ value, unit }: { value: string; unit: string }) {
  return (
    <>
      {value}
      {unit && <small>{unit}</small>}
    </>
  )
}

/** An amount to the last decimal: the longer it is, the smaller, since one broken in two reads as another. */
export function MoneyFigure({ children }: { children: string }) {
  return (
    <span className="qc-money-figure" style={{ '--length': children.length } as CSSProperties}>
      {children}
    </span>
  )
}

export function DurationFigure({ ms }: { ms: number | null }) {
  if (ms === null) return NO_VALUE
  const text = formatDuration(ms)
  // Minutes with seconds have two units, which stay as they are.
  const [, value, unit] = /^([\d.,]+)\s*(\D+)$/.exec(text) ?? []
  return value && unit ? <Figure value={value} unit={unit} /> : text
}
