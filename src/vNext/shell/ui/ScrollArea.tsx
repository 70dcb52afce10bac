import type { ReactNode } from 'react'
import { useScrollState } from '../device/useScrollState'
import { classes } from './classes'
import './table.css'

interface ScrollAreaProps {
  readonly className?: string
  /** Bounds the height; the table's headings stay in sight. */
  readonly sticky?: boolean
  readonly children: ReactNode
}

/** Holds a table that may be wider than its card. */
export function ScrollArea({ className, sticky = false, children }: ScrollAreaProps) {
  const scroll = useScrollState<HTMLDivElement>()
  return (
    <div
      ref={scroll.ref}
      className={classes(scroll.className, sticky && 'is-sticky', className)}
      {...scroll.scrollProps}
    >
      {children}
    </div>
  )
}
