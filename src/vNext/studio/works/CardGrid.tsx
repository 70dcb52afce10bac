import type { ReactNode } from 'react'
import './imageCard.css'

/** Fills whole rows at every number of columns. */
export const LOT_SIZE = 12

interface CardGridProps {
  readonly label: string
  /** Its cards, as list items. */
  readonly children: readonly ReactNode[]
}

/** Small cards, hundreds if need be: a card that changes moves only the few that share its lot. */
export function CardGrid({ label, children }: CardGridProps) {
  const lots = Array.from({ length: Math.ceil(children.length / LOT_SIZE) }, (_, lot) => lot * LOT_SIZE)
  return (
    // biome-ignore lint/a11y/useSemanticElements: the items of a list element could not be grouped
    <div className="qc-imglots" role="list" aria-label={label}>
      {lots.map(start => (
        <div key={start} className="qc-imgworks" role="presentation">
          {children.slice(start, start + LOT_SIZE)}
        </div>
      ))}
    </div>
  )
}
