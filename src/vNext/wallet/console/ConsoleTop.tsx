import type { ReactNode } from 'react'
import './consoleTop.css'

interface ConsoleTopProps {
  readonly title: string
  /** Below the title. */
  readonly sub?: ReactNode
  readonly children: ReactNode
}

/** The heading of a console page. It has no way back: these pages are places of their own. */
export function ConsoleTop({ title, sub, children }: ConsoleTopProps) {
  return (
    <header className="qc-console-top">
      <div>
        <h1>{title}</h1>
        {sub}
      </div>
      <div className="qc-console-top-do">{children}</div>
    </header>
  )
}
