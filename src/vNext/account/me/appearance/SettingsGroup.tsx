import type { ReactNode } from 'react'
import { TermHint } from '../../../shell/kit/ui'

interface SettingsGroupProps {
  /** Shown as it is, like the hint. */
  readonly title: string
  readonly hint?: string
  readonly children: ReactNode
}

export function SettingsGroup({ title, hint, children }: SettingsGroupProps) {
  return (
    <section className="qc-account-setting">
      <h3>
        {title}
        {hint && <TermHint text={hint} />}
      </h3>
      {children}
    </section>
  )
}
