import { type ReactNode, useLayoutEffect, useRef } from 'react'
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
  /** With another one the box begins at its top. */
  readonly contentKey?: unknown
  readonly children: ReactNode
}

/** Holds a table that may be wider than its card. */
export function ScrollArea({ className, sticky = false, keep, contentKey, children }: ScrollAreaProps) {
  const { ref, isClipped, isAtEnd, onScroll } = useScrollState<HTMLDivElement>()
  useKeptScroll(keep, ref)
  const lastKey = useRef(contentKey)
  useLayoutEffect(() => {
    if (lastKey.current === contentKey) return
    lastKey.current = contentKey
    if (ref.current) ref.current.scrollTop = 0
  }, [contentKey, ref])
  return (
    <div
      ref={ref}
      className={classes(
        'qc-table-wrap',
        isClipped && 'is-clipped',
        isAtEnd && 'is-atend',
        sticky && 'is-sticky',
        className,
      )}
      onScroll={onScroll}
    >
      {children}
    </div>
  )
}
