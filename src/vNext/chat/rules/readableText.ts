import type { ChatItem } from '../../core/api/types'
import { storyOf } from '../../roleplay/stateBoard'

/** What can be read of a message, for whoever takes it elsewhere: a story's state board is no part of it. */
export function readableText({ content }: Pick<ChatItem, 'content'>): string {
  const story = storyOf(content)
  // Code, too, may end in a line of backticks: the name tells a board.
  const hasBoard = content.includes('```s', story.length)
  return hasBoard ? story : content
}
