import { ChevronLeft } from 'lucide-react'
import { type ReactNode, useRef } from 'react'
import { useI18n } from '../../../core/i18n/LanguageProvider'
import { useKeptScroll } from '../data/useKept'
import { classes } from './classes'
import { ReplacingLink } from './ReplacingLink'
import './screen.css'

interface ScreenProps {
  /** Usually a PageHeader; it scrolls with the page. */
  readonly header?: ReactNode
  /** On wide screens: one list or form is narrow, a table of many columns wide. */
  readonly width?: 'narrow' | 'normal' | 'wide'
  /** Two columns on wide screens: what one does, then what happened. Each child is a column. */
  readonly split?: boolean
  readonly className?: string
  readonly pageClassName?: string
  /** The screen's own name on its page: where it stands is there again after "back" and a reload. */
  readonly keep?: string
  /** What stays in place while the page scrolls: a bar at the foot, a floating button. */
  readonly footer?: ReactNode
  readonly children: ReactNode
}

/** The skeleton of a page. Sheets opened inside it cover exactly this box. */
export function Screen({
  header,
  width = 'normal',
  split,
  className,
  pageClassName,
  keep,
  footer,
  children,
}: ScreenProps) {
  const scroller = useRef<HTMLDivElement>(null)
  useKeptScroll(keep, scroller)
  return (
    <section className={classes('qc-screen', width !== 'normal' && `is-${width}`, className)}>
      <div ref={scroller} className="qc-page-scroll">
        {header}
        <div className={classes('qc-page', split && 'is-split', pageClassName)}>{children}</div>
      </div>
      {footer}
    </section>
  )
}

interface PageHeaderProps {
  readonly title: ReactNode
  /** The page that the back link leads to; without one there is no link. */
  readonly back?: string
  /** Where the visit came from, when the page it leads back to wants to know. */
  readonly from?: string | null
  /** Where a sign-in leads to, when the link leads back to its form. */
  readonly next?: string | null
  /** A text key. */
  readonly backLabel?: string
  /** Runs as the back link is pressed. */
  readonly onBack?: () => void
  readonly actions?: ReactNode
}

export function PageHeader({
  title,
  back,
  from,
  next,
  backLabel = '返回',
  onBack,
  actions,
}: PageHeaderProps) {
  const { t } = useI18n()
  return (
    <header className="qc-head">
      {back === undefined ? (
        <span />
      ) : (
        <ReplacingLink
          className="qc-iconbtn"
          to={back}
          params={{ from, next }}
          isUp
          aria-label={t(backLabel)}
          title={t(backLabel)}
          onClick={onBack}
        >
          <ChevronLeft size={22} className="qc-icon" />
        </ReplacingLink>
      )}
      <h1 className="qc-head-title">{title}</h1>
      <div className="qc-head-actions">{actions}</div>
    </header>
  )
}
