import { isValidElement, type ReactNode } from 'react'
import type { Column } from './columns'

/** What a row is called, and what else its columns have words for. */
export function namesOf<Row>(columns: readonly Column<Row>[], row: Row): string {
  return columns
    .filter(({ place, words }) => words || place === 'title' || place === 'sub')
    .map(({ words, inCard, cell }) => words?.(row) ?? wordsIn((inCard ?? cell)(row)))
    .join('\n')
}

/** All that elements say without being drawn. */
function wordsIn(content: ReactNode): string {
  if (typeof content === 'string' || typeof content === 'number') return `${content}`
  if (Array.isArray(content)) return content.map(wordsIn).join('')
  return isValidElement<{ readonly children?: ReactNode }>(content) ? wordsIn(content.props.children) : ''
}
