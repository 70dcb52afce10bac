import { type KeyboardEvent, type ReactNode, useLayoutEffect } from 'react'
import { useI18n } from '../../core/i18n/LanguageProvider'
import { Spinner } from '../../shell/kit/ui'
import { followDrawnLink } from './addresses'
import { paintGuarded } from './drawingGuard'

interface DrawingCardProps {
  readonly source: string
  /** Safe to show. */
  readonly svg: string
  readonly onZoom: (svg: string) => void
}

export function DrawingCard({ source, svg, onZoom }: DrawingCardProps) {
  const { t } = useI18n()
  useLayoutEffect(() => paintGuarded(source), [source])
  const onKeyDown = (event: KeyboardEvent) => {
    const isOnCard = event.target === event.currentTarget
    if (!isOnCard || (event.key !== 'Enter' && event.key !== ' ')) return
    event.preventDefault()
    onZoom(svg)
  }
  return (
    // biome-ignore lint/a11y/useSemanticElements: a button may not hold the text and tables of a diagram
    <div
      className="md-svgcard"
      role="button"
      tabIndex={0}
      aria-label={t('点击放大图表')}
      onClick={event => followDrawnLink(event) || onZoom(svg)}
      onKeyDown={onKeyDown}
      // biome-ignore lint/security/noDangerouslySetInnerHtml: sanitised by whoever drew it
      dangerouslySetInnerHTML={{ __html: svg }}
    />
  )
}

export function PendingCard({ children }: { children: ReactNode }) {
  return (
    <div className="md-svgcard md-svgcard-pending" role="status">
      <Spinner />
      {children}
    </div>
  )
}
