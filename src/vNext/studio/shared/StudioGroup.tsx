import type { ReactNode } from 'react'
import './studioForm.css'

interface StudioGroupProps {
  /** Shown as it is. */
  readonly title: string
  /** The present value, at the end of the title's line. */
  readonly value?: ReactNode
  readonly children: ReactNode
}

/** A part of a studio's form under its name. */
export function StudioGroup({ title, value, children }: StudioGroupProps) {
  return (
    <div className="qc-studio-group">
      <header>
        <b>{title}</b>
        {value && <output>{value}</output>}
      </header>
      {children}
    </div>
  )
}
