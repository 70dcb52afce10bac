/** One page of a list. The cursor is the server's own; it only ever goes back as `PageQuery.cursor`. */
export interface Page<T> {
  items: T[]
  /** Null on the last page. */
  nextCursor: string | null
}

export interface PageQuery {
  cursor?: string | undefined
  limit?: number | undefined
}
