import type { ComponentProps, ReactNode } from 'react'
import './chips.css'
import { classes } from './classes'

export type ChipTone = 'ok' | 'warn' | 'danger' | 'neutral' | 'accent'

/** Says something; what can be pressed is a Choice. */
export function Chip({ tone = 'ok', children }: { tone?: ChipTone; children: ReactNode }) {
  return <span className={classes('qc-chip', tone !== 'ok' && `qc-chip-${tone}`)}>{children}</span>
}

interface ChoiceProps extends ComponentProps<'button'> {
  readonly active: boolean
}

export function Choice({ active, className, ...rest }: ChoiceProps) {
  return (
    <button
      type="button"
      aria-pressed={active}
      {...rest}
      className={classes('qc-choice', active && 'is-active', className)}
    />
  )
}
