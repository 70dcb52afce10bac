import type { ReactNode, Ref } from 'react'
import { formatDateTime } from '../../shell/kit/format'
import './letter.css'

interface LetterProps {
  readonly title?: string
  readonly sentAt: string
  readonly children: ReactNode
  readonly ref?: Ref<HTMLElement> | undefined
}

/** Something that was written to or by the user: the date stands in the margin where there is one. */
export function Letter({ title, sentAt, children, ref }: LetterProps) {
  return (
    <article ref={ref} className="qc-letter">
      {title && <h2>{title}</h2>}
      {children}
      <time dateTime={sentAt}>{formatDateTime(sentAt)}</time>
    </article>
  )
}
