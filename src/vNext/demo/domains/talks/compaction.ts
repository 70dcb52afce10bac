/*
 * Shortens a conversation's live context by replacing its older messages with a summary. The
 * messages stay stored; only the marker contextFromMessageId moves, and contextOf reads what lies
 * after it. Each compaction therefore starts where the last one ended. The summary text and the
 * token counts are fixed demo values, but the charge goes through chargeUsage.
 */
import type { ChatMessage, CompactionResult, Conversation } from '../../../core/api/types'
import type { DemoContext } from '../../engine/context'
import { refusal } from '../../engine/errors'
import { chargeUsage } from '../../shared/money'

/** The newest messages stay as they are, unless there are no others. */
const KEPT_MESSAGES = 2

/** The live context: what no summary holds yet. */
function contextOf({ contextFromMessageId }: Conversation, messages: readonly ChatMessage[]) {
  // With no marker, or one that matches no message, findIndex gives -1 and the slice starts at 0,
  // so everything is live.
  return messages.slice(messages.findIndex(({ id }) => id === contextFromMessageId) + 1)
}

/** Folds the older messages of a conversation into a summary, which is charged. */
export function compactConversation(
  context: DemoContext,
  conversation: Conversation,
  model: string,
): CompactionResult {
  const { state, nowText } = context
  const live = contextOf(conversation, state.messages.get(conversation.id) ?? [])
  // Of 5 live messages 3 are folded and 2 stay; of exactly 2, both are folded.
  const compactedCount = live.length > KEPT_MESSAGES ? live.length - KEPT_MESSAGES : live.length
  const last = live[compactedCount - 1]
  // Refused before the charge, so a conversation that is too short costs nothing. The check on
  // last also satisfies the type of an indexed read.
  if (live.length < 2 || !last) throw refusal(400, 'NOTHING_TO_COMPACT', '上下文消息不足，无需压缩')

  const summary =
    `（演示摘要）已归纳 ${compactedCount} 条较早消息：围绕「${conversation.title}」的讨论要点、` +
    '已确认的结论与待办均已保留，后续回答基于本摘要继续。'
  // Raising the counter gives this charge a request id of its own.
  const { usage, wallet } = chargeUsage(context, {
    requestId: `req_compact_${++state.chatSeq}`,
    model,
    inputTokens: 358,
    outputTokens: 96,
    cachedInputTokens: 214,
    costMicrounits: 120_000,
    durationMs: 2100,
  })
  // The marker is set to the last folded message, so the kept ones remain live. The conversation
  // passed in is not changed.
  const compacted: Conversation = {
    ...conversation,
    contextSummary: summary,
    contextFromMessageId: last.id,
    updatedAt: nowText(),
  }
  state.conversations = state.conversations.map(other => (other.id === conversation.id ? compacted : other))
  return { conversationId: conversation.id, summary, compactedCount, usage, wallet, conversation: compacted }
}
