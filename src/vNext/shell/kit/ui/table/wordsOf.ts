import { isValidElement, type ReactNode } from 'react'
import type { Column } from './columns'

/** What a row says, as far as its cells tell without being drawn. */
export function wordsOf<Row>(columns: readonly Column<Row>[], row: Row): string {
  return columns.map(({ words, inCard, cell }) => words?.(row) ?? wordsIn((inCard ?? cell)(row))).join('\n')
}

function wordsIn(content: ReactNode): string {
  if (typeof content === 'string' || typeof content === 'number') return `${content}`
  if (Array.isArray(content)) return content.map(wordsIn).join('')
  return isValidElement<{ readonly children?: ReactNode }>(content) ? wordsIn(content.props.children) : ''
}
