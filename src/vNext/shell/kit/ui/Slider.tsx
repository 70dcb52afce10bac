/*
 * Wraps a native range input whose value the caller holds, and passes the filled share of the
 * track to the style sheet as --p.
 */
import type { CSSProperties } from 'react'
import { useField } from './fields'
import './range.css'

interface SliderProps {
  readonly label?: string
  /** What the value means, for assistive technology. */
  readonly valueText?: string
  readonly value: number
  readonly min: number
  readonly max: number
  readonly step: number
  readonly disabled?: boolean
  readonly onChange: (value: number) => void
  /** The user has let go: the moment to save. */
  readonly onRelease?: () => void
}

/**
 * onRelease is bound to pointer up, key up and blur, so it can run more than once for one change,
 * or with no change at all.
 */
export function Slider({ label, valueText, value, onChange, onRelease, ...range }: SliderProps) {
  // A value of 30 between 20 and 60 gives 10 / 40 = 0.25, so --p is 25%. An empty range counts as
  // 0 instead of dividing by zero.
  const share = range.max > range.min ? (value - range.min) / (range.max - range.min) : 0
  return (
    <input
      {...useField()}
      type="range"
      className="qc-range"
      aria-label={label}
      aria-valuetext={valueText}
      {...range}
      value={value}
      style={{ '--p': `${share * 100}%` } as CSSProperties}
      onChange={event => onChange(Number(event.target.value))}
      onPointerUp={onRelease}
      onKeyUp={onRelease}
      onBlur={onRelease}
    />
  )
}
