import type { ReactNode } from 'react'
import { useI18n } from '../../../../core/i18n/LanguageProvider'
import { type CellPlace, type Column, isNothing } from './columns'
import './recordCard.css'

interface RecordCardProps<Row> {
  readonly id: string
  readonly row: Row
  readonly columns: readonly Column<Row>[]
  /** The buttons at the foot. */
  readonly children?: ReactNode
  /** What is unfolded under them. */
  readonly below?: ReactNode
}

interface Piece {
  readonly id: string
  readonly label: string
  readonly content: ReactNode
  readonly numeric: boolean
}

/** A row of a table as a phone shows it: name, state, values with their names, and what can be done. */
export function RecordCard<Row>({ id, row, columns, children, below }: RecordCardProps<Row>) {
  const { t } = useI18n()
  const pieces = (wanted: CellPlace): Piece[] =>
    columns.flatMap(({ id, label, cell, inCard, place = 'fact', numeric = false }) => {
      if (place !== wanted) return []
      const content = (inCard ?? cell)(row)
      return isNothing(content) ? [] : [{ id, label, content, numeric }]
    })
  const contents = (wanted: CellPlace) =>
    pieces(wanted).map(({ id, content }) => <span key={id}>{content}</span>)

  const subs = contents('sub')
  const facts = pieces('fact')
  return (
    <article className="qc-admin-card" data-row={id}>
      <header>
        <div>
          <b>{contents('title')}</b>
          {subs.length > 0 && <small className="qc-record-subs">{subs}</small>}
        </div>
        <span className="qc-record-state">{contents('state')}</span>
      </header>
      {pieces('line').map(({ id, content }) => (
        <div key={id}>{content}</div>
      ))}
      {facts.length > 0 && (
        <dl>
          {facts.map(({ id, label, content, numeric }) => (
            <div key={id}>
              <dt>{t(label)}</dt>
              <dd className={numeric ? 'is-num' : undefined}>{content}</dd>
            </div>
          ))}
        </dl>
      )}
      {children && <footer>{children}</footer>}
      {!isNothing(below) && <div>{below}</div>}
    </article>
  )
}
