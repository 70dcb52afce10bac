export interface TextPiece {
  readonly text: string
  /** Where it begins. */
  readonly start: number
  readonly isMarked: boolean
}

/** A text in pieces: where several of the terms begin together, the one listed first is marked. */
export function highlightTerms(text: string, matched: readonly string[]): TextPiece[] {
  const places = [...new Set(matched)].filter(Boolean).map(term => ({ term, start: text.indexOf(term) }))
  const pieces: TextPiece[] = []
  let position = 0
  for (;;) {
    for (const place of places) {
      if (place.start >= 0 && place.start < position) place.start = text.indexOf(place.term, position)
    }
    const next = places.filter(({ start }) => start >= 0).toSorted((a, b) => a.start - b.start)[0]
    const plain = text.slice(position, next?.start)
    if (plain) pieces.push({ text: plain, start: position, isMarked: false })
    if (!next) return pieces
    pieces.push({ text: next.term, start: next.start, isMarked: true })
    position = next.start + next.term.length
  }
}
