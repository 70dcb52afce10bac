import { useMemo } from 'react'
import type { ChatItem } from '../../../core/api/types'
import {
  extractQuickReplies,
  parseReplyChoices,
  QUICK_REPLY_MAX,
  type ReplyChoice,
  stripChoiceList,
} from '../../../roleplay/replyChoices'
import type { Stage } from '../../state/chatPage'
import { useChat } from '../../state/chatState'
import { useStory } from './useStory'

const SCRIPT_START = '开始'

export interface WaysOn {
  readonly choices: readonly ReplyChoice[]
  readonly quickReplies: readonly string[]
}

const NO_WAYS_ON: WaysOn = { choices: [], quickReplies: [] }

/** What the last answer offers to say next. */
export function waysOn(items: readonly ChatItem[], isRoleplay: boolean, stage: Stage): WaysOn {
  const last = items.at(-1)
  if (!isRoleplay || last?.role !== 'assistant' || last.status !== 'completed') return NO_WAYS_ON
  const choices = parseReplyChoices(last.content)
  if (stage === 'chat') return { choices, quickReplies: [] }

  const invited = extractQuickReplies(choices.length > 0 ? stripChoiceList(last.content) : last.content)
  const replies = invited.filter(reply => !choices.some(choice => choice.action === reply))
  const isOpening = stage === 'script' && !items.some(item => item.role === 'user')
  if (isOpening && !replies.includes(SCRIPT_START)) replies.unshift(SCRIPT_START)
  return { choices, quickReplies: replies.slice(0, QUICK_REPLY_MAX) }
}

/** The story options and quick replies of the last answer. */
export function useWaysOn(): WaysOn {
  const { isRoleplay, stage } = useStory()
  // A growing answer offers nothing yet, and must not be read piece by piece.
  const items = useChat(state => (state.items.at(-1)?.status === 'completed' ? state.items : null))
  return useMemo(() => waysOn(items ?? [], isRoleplay, stage), [items, isRoleplay, stage])
}
