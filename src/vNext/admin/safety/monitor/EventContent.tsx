import type { ReactNode } from 'react'
import type { ModerationEvent } from '../../../core/api/types'
import { useI18n } from '../../../core/i18n/LanguageProvider'
import { Chip } from '../../../shell/kit/ui'
import './eventContent.css'
import { highlightTerms } from './highlightTerms'
import { ModerationThumbnail } from './ModerationThumbnail'

interface EventContentProps {
  readonly event: ModerationEvent
  /** Stands with the pictures. */
  readonly note?: ReactNode
}

/** What was checked, with the words that were found in it, and the pictures that belong to it. */
export function EventContent({ event, note }: EventContentProps) {
  const { t } = useI18n()
  const { content, matched, category, term, images } = event
  return (
    <div className="qc-event">
      <p>
        {highlightTerms(content, matched).map(({ text, start, isMarked }) =>
          isMarked ? (
            <mark key={start} className="qc-admin-mark">
              {text}
            </mark>
          ) : (
            text
          ),
        )}
      </p>
      {category && (
        <Chip tone="neutral">
          {t('{category} · 命中「{term}」', { category: t(category), term: term ?? '' })}
        </Chip>
      )}
      {(images.length > 0 || note) && (
        <div className="qc-event-shots">
          {images.map(({ id }) => (
            <ModerationThumbnail key={id} imageId={id} />
          ))}
          {note}
        </div>
      )}
    </div>
  )
}
