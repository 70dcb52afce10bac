const OPENING_FENCE = '```stateboard'
const CLOSING_FENCE = '```'
const REST_OF_LINE_PATTERN = /\s*\n/y
const FENCE_LINE_PATTERN = /^ *```/gm

/**
 * The reply without the state board that ends it. While the reply streams, everything from the opening
 * fence on is hidden; afterwards only a finished block with nothing behind it.
 */
export function stripStateBoard(reply: string, streaming = false): string {
  const start = streaming ? openBoardStart(reply) : finishedBoardStart(reply)
  return (start < 0 ? reply : reply.slice(0, start)).trimEnd()
}

/** What a reader sees of a reply: one that was stopped or cut off may have ended within its board. */
export function storyOf(reply: string, streaming = false): string {
  const story = stripStateBoard(reply, streaming)
  const start = story.lastIndexOf(OPENING_FENCE)
  const isCutOff = start >= 0 && !story.includes(CLOSING_FENCE, start + OPENING_FENCE.length)
  const end = isCutOff ? start : begunFenceStart(story)
  return end < 0 ? story : story.slice(0, end).trimEnd()
}

function openBoardStart(reply: string): number {
  const start = reply.indexOf(OPENING_FENCE)
  return start < 0 ? begunFenceStart(reply) : start
}

/** A fence that has only begun to arrive would show as an empty block of code. */
function begunFenceStart(reply: string): number {
  const lastLine = reply.lastIndexOf('\n') + 1
  const hasBegun = lastLine < reply.length && OPENING_FENCE.startsWith(reply.slice(lastLine))
  // After an odd number of fences the next one closes a block.
  const fences = reply.slice(0, lastLine).match(FENCE_LINE_PATTERN)?.length ?? 0
  return hasBegun && fences % 2 === 0 ? lastLine : -1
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
