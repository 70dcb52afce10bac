import type { CSSProperties } from 'react'
import { splitLinks } from './links'
import './linkifiedText.css'

interface LinkifiedTextProps {
  readonly content: string
  readonly className?: string
  readonly style?: CSSProperties
}

/** The text of an announcement or a notice, its web addresses as links. */
export function LinkifiedText({ content, className = 'qc-announcement-content', style }: LinkifiedTextProps) {
  return (
    <p className={className} style={style}>
      {splitLinks(content).map((part, index) => {
        // biome-ignore lint/suspicious/noArrayIndexKey: the parts of a text have no other identity
        if (part.type === 'text') return <span key={index}>{part.value}</span>
        return (
          <a
            // biome-ignore lint/suspicious/noArrayIndexKey: as above
            key={index}
            className="qc-announcement-link"
            href={part.href}
            target="_blank"
            rel="noopener noreferrer"
          >
            {part.value}
          </a>
        )
      })}
    </p>
  )
}
