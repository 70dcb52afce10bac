import type { ReactNode } from 'react'
import { TermHint } from '../../shell/kit/ui'

interface SettingBlockProps {
  readonly title: string
  /** Explains the word. */
  readonly hint?: string
  /** What holds now, or how much is written. */
  readonly value?: string
  readonly note?: string
  /** In the title line, at its end. */
  readonly control?: ReactNode
  readonly children?: ReactNode
}

export function SettingBlock({ title, hint, value, note, control, children }: SettingBlockProps) {
  return (
    <section className="qc-setting">
      <header>
        <h3>{title}</h3>
        {hint && <TermHint text={hint} />}
        {value && <output>{value}</output>}
        {control}
      </header>
      {children}
      {note && <p className="qc-hint">{note}</p>}
    </section>
  )
}
