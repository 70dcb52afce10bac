import type { ReactNode } from 'react'
import type { CardReview } from '../../../../core/api/types'
import { classes } from '../../../../shell/kit/ui'
import { reviewPieces } from './reviewPieces'

interface ReviewedText {
  readonly text: string
  readonly review: CardReview | null
  /** Without it, the findings of all fields. */
  readonly field?: string
  /** Within a line, instead of a block of its own. */
  readonly inline?: boolean
}

/** A text with what the machine found in it marked, line breaks and blanks as they are. */
export function highlightReviewSpans({ text, review, field, inline = false }: ReviewedText): ReactNode {
  const pieces = reviewPieces(text, review, field).map(piece =>
    piece.action === null ? (
      piece.text
    ) : (
      <mark key={piece.start} className={classes('qc-admin-mark', piece.action === 'block' && 'is-block')}>
        {piece.text}
      </mark>
    ),
  )
  if (inline) return <span className="qc-review-run">{pieces}</span>
  return <div className="qc-review-words">{pieces}</div>
}
