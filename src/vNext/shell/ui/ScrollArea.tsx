import type { ReactNode } from 'react'
import { useKeptScroll } from '../data/useKept'
import { useScrollState } from '../device/useScrollState'
import { classes } from './classes'
import './table.css'

interface ScrollAreaProps {
  readonly className?: string | undefined
  /** Bounds the height; the table's headings stay in sight. */
  readonly sticky?: boolean
  /** The box's own name on its page: where it stands is there again after "back" and a reload. */
  readonly keep?: string | undefined
  readonly children: ReactNode
}

/** Holds a table that may be wider than its card. */
export function ScrollArea({ className, sticky = false, keep, children }: ScrollAreaProps) {
  const scroll = useScrollState<HTMLDivElement>()
  useKeptScroll(keep, scroll.ref)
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
