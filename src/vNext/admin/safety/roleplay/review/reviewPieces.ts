import type { CardReview, ReviewFinding } from '../../../../core/api/types'

export interface ReviewPiece {
  readonly text: string
  /** Where it begins in the whole text. */
  readonly start: number
  /** Null for plain text. */
  readonly action: ReviewFinding['action'] | null
}

/**
 * A text cut where the machine found something: in one field, or in any without a field. Of two findings that
 * overlap the first one counts, and what lies outside the text none.
 */
export function reviewPieces(text: string, review: CardReview | null, field?: string): ReviewPiece[] {
  const spans = (review?.fields ?? [])
    .filter(reviewed => field === undefined || reviewed.field === field)
    .flatMap(({ findings }) =>
      findings.flatMap(({ action, spans }) => spans.map(span => ({ ...span, action }))),
    )
    .filter(({ start, end }) => start >= 0 && end <= text.length && end > start)
    .sort((one, other) => one.start - other.start)

  const pieces: ReviewPiece[] = []
  let at = 0
  const cut = (end: number, action: ReviewPiece['action']) => {
    if (end > at) pieces.push({ text: text.slice(at, end), start: at, action })
    at = end
  }
  for (const { start, end, action } of spans) {
    if (start < at) continue
    cut(start, null)
    cut(end, action)
  }
  cut(text.length, null)
  return pieces
}
