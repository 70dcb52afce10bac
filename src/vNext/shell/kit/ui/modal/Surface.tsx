/*
 * Leaves a hidden marker in its place at all times and, while mounted, draws the children through
 * a portal into host.
 */
import type { ReactNode, RefObject } from 'react'
import { createPortal } from 'react-dom'

interface SurfaceProps {
  readonly marker: RefObject<HTMLSpanElement | null>
  readonly host: Element | null | undefined
  readonly mounted: boolean
  readonly children: ReactNode
}

export function Surface({ marker, host, mounted, children }: SurfaceProps) {
  // An undefined host holds the children back; null draws them right here, beside the marker.
  const content = mounted && host !== undefined && children
  return (
    <>
      <span ref={marker} hidden />
      {content && host ? createPortal(content, host) : content}
    </>
  )
}
