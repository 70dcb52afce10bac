const OPENING_FENCE = '```stateboard'
const CLOSING_FENCE = '```'
const REST_OF_LINE_PATTERN = /\s*\n/y

/**
 * The reply without the state board that ends it. While the reply streams, everything from the opening
 * fence on is hidden; afterwards only a finished block with nothing behind it.
 */
export function stripStateBoard(reply: string, streaming = false): string {
  const start = streaming ? reply.indexOf(OPENING_FENCE) : finishedBoardStart(reply)
  return (start < 0 ? reply : reply.slice(0, start)).trimEnd()
}

function finishedBoardStart(reply: string): number {
  const text = reply.trimEnd()
  if (!text.endsWith(CLOSING_FENCE)) return -1
  const closing = text.length - CLOSING_FENCE.length
  let start = text.indexOf(OPENING_FENCE)
  while (start >= 0) {
    REST_OF_LINE_PATTERN.lastIndex = start + OPENING_FENCE.length
    if (REST_OF_LINE_PATTERN.lastIndex < closing && REST_OF_LINE_PATTERN.test(text)) return start
    start = text.indexOf(OPENING_FENCE, start + OPENING_FENCE.length)
  }
  return -1
}
