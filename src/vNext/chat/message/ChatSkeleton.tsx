/*
 * Lays out five fixed bars in the shape of a short chat, questions on one side and answers on the
 * other, under a single status label for screen readers.
 */
import { useI18n } from '../../core/i18n/LanguageProvider'
import { Skeleton } from '../../shell/kit/ui'
import './placeholders.css'

/** A date, a question, an answer, a question, an answer. */
const BARS = [
  { width: 120, height: 14, radius: 7, place: 'center', margin: '4px 0 20px' },
  { width: '70%', height: 44, radius: 16, place: 'flex-end', margin: '0 0 16px' },
  { width: '86%', height: 120, radius: 16, place: 'flex-start', margin: '0 0 16px' },
  { width: '52%', height: 44, radius: 16, place: 'flex-end', margin: '0 0 16px' },
  { width: '78%', height: 72, radius: 16, place: 'flex-start', margin: '0' },
] as const

/** Stands in for the messages while they load. */
export function ChatSkeleton() {
  const { t } = useI18n()
  // The width of a bar is also its key, so a bar added to the list needs a width that no other
  // has.
  return (
    <div className="qc-chat-skeleton" role="status" aria-label={t('加载中')}>
      {BARS.map(({ width, height, radius, place, margin }) => (
        <Skeleton
          key={`${width}`}
          width={width}
          height={height}
          radius={radius}
          style={{ alignSelf: place, margin }}
        />
      ))}
    </div>
  )
}
