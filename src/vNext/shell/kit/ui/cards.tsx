import { ChevronRight } from 'lucide-react'
import type { ComponentProps, ReactNode } from 'react'
import './cards.css'
import { classes } from './classes'

interface CardProps extends Omit<ComponentProps<'section'>, 'title'> {
  readonly title?: ReactNode
  /** At the right end of the title line: a link, a small button, a hint. */
  readonly extra?: ReactNode
  /** Without inner margins, for lists and tables. */
  readonly flush?: boolean
}

export function Card({ title, extra, flush, className, children, ...rest }: CardProps) {
  return (
    <section {...rest} className={classes('qc-card', flush && 'is-flush', className)}>
      {(title || extra) && (
        <header className="qc-card-head">
          {title && <h2>{title}</h2>}
          {extra}
        </header>
      )}
      {children}
    </section>
  )
}

/** A group of rows: settings, places to go. */
export function Rows({ className, ...rest }: ComponentProps<'div'>) {
  return <div {...rest} className={classes('qc-rows', className)} />
}

interface RowProps {
  readonly icon?: ReactNode
  /** The text, and marks that belong to it. */
  readonly children: ReactNode
  /** At the right end: the present value, or a control. */
  readonly end?: ReactNode
  readonly danger?: boolean
  readonly className?: string
}

const rowClass = ({ danger, className }: RowProps) => classes('qc-row', danger && 'is-danger', className)

function RowContent({ icon, children, end, leads }: RowProps & { leads?: boolean }) {
  return (
    <>
      {icon}
      <span className="qc-row-main">{children}</span>
      {typeof end === 'string' ? <span className="qc-row-end">{end}</span> : end}
      {leads && <ChevronRight size={16} className="qc-icon qc-row-go" />}
    </>
  )
}

export function RowLink({ href, ...row }: RowProps & { href: string }) {
  return (
    <a className={rowClass(row)} href={href}>
      <RowContent {...row} leads />
    </a>
  )
}

export function RowButton({
  onClick,
  disabled,
  ...row
}: RowProps & { onClick: () => void; disabled?: boolean }) {
  return (
    <button type="button" className={rowClass(row)} disabled={disabled} onClick={onClick}>
      <RowContent {...row} leads={!row.danger} />
    </button>
  )
}

/** A row whose control stands in `end`: pressing anywhere on it reaches the control. */
export function RowLabel(row: RowProps) {
  return (
    // biome-ignore lint/a11y/noLabelWithoutControl: the control is the `end` of the row
    <label className={rowClass(row)}>
      <RowContent {...row} />
    </label>
  )
}
