/*
 * Draws a decorative spinner, hidden from assistive technology, sized in pixels through --size.
 */
import type { CSSProperties } from 'react'
import './spinner.css'

export function Spinner({ size = 18 }: { size?: number }) {
  return <span className="qc-spinner" style={{ '--size': `${size}px` } as CSSProperties} aria-hidden="true" />
}
