import { ChevronDown, Globe } from 'lucide-react'
import { useId, useState } from 'react'
import type { SearchSource } from '../../core/api/types'
import { useI18n } from '../../core/i18n/LanguageProvider'
import { classes } from '../../shell/kit/ui'
import { linkHostLabel } from '../attachments/FileChip'
import './sources.css'

const isWebAddress = (url: string): boolean => /^https?:\/\//i.test(url.trim())

/** The pages that an answer was read from. */
export function SourcesFold({ sources }: { readonly sources: readonly SearchSource[] }) {
  const { t } = useI18n()
  const id = useId()
  const [isOpen, setIsOpen] = useState(false)
  return (
    <div className="qc-sources">
      <button
        type="button"
        aria-expanded={isOpen}
        aria-controls={isOpen ? id : undefined}
        onClick={() => setIsOpen(!isOpen)}
      >
        <Globe size={14} className="qc-icon" />
        {t('联网搜索 · {n} 条结果', { n: sources.length })}
        <ChevronDown size={14} className={classes('qc-icon qc-turn', isOpen && 'is-turned')} />
      </button>
      {isOpen && (
        <ul id={id} aria-label={t('参考来源')}>
          {sources.map(source => (
            <li key={`${source.index} ${source.url}`}>
              <Source {...source} />
            </li>
          ))}
        </ul>
      )}
    </div>
  )
}

function Source({ index, title, url }: SearchSource) {
  const content = (
    <>
      <span>[{index}]</span>
      <span className="qc-ellipsis">{title}</span>
      <small>{linkHostLabel(url)}</small>
    </>
  )
  // A search result's address comes from outside: only web pages are opened.
  if (!isWebAddress(url)) return <div>{content}</div>
  return (
    <a href={url} target="_blank" rel="noopener noreferrer" referrerPolicy="no-referrer">
      {content}
    </a>
  )
}
