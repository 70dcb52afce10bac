import type { CSSProperties } from 'react'
import { classes } from './classes'
import './river.css'

interface RiverProps {
  /** Where the stone lies in the positioned parent, which clips: CSS lengths. */
  readonly x?: string
  readonly y?: string
  /** No stone: the middle is left free for the logo. */
  readonly bare?: boolean
  readonly className?: string
}

/** The river parts round the place where one lives. It belongs where people arrive. */
export function River({ x, y, bare, className }: RiverProps) {
  return (
    <i
      className={classes('qc-river', bare && 'is-bare', className)}
      style={{ '--x': x, '--y': y } as CSSProperties}
      aria-hidden="true"
    />
  )
}
