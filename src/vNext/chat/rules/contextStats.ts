import type { ChatItem, Conversation } from '../../core/api/types'
import type { ContextStats } from '../state/chatState'
import { estimateFileTokens, estimatePromptTokens, estimateTokens } from './tokenEstimate'

type Compaction = Pick<Conversation, 'contextFromMessageId' | 'contextSummary'>

const sumOf = <T>(list: readonly T[], weigh: (entry: T) => number): number =>
  list.reduce((sum, entry) => sum + weigh(entry), 0)

// Stored messages never change, so that only the growing answer is weighed anew.
const textWeights = new WeakMap<ChatItem, number>()

function textTokens(item: ChatItem): number {
  const known = textWeights.get(item)
  if (known !== undefined) return known
  const tokens = estimateTokens(item.content)
  textWeights.set(item, tokens)
  return tokens
}

const mediaTokens = ({ images = [], files = [] }: ChatItem): number =>
  estimatePromptTokens('', images.length) + sumOf(files, ({ chars }) => estimateFileTokens(chars))

const isInContext = ({ status, content }: ChatItem): boolean =>
  status !== 'failed' && !(status === 'streaming' && content === '')

/** How much of a model's window the conversation fills, by estimate. */
export function computeContextStats(
  items: readonly ChatItem[],
  compaction: Compaction | null,
  contextLimit: number,
  systemPrompt: string,
): ContextStats {
  const foldedUpTo = compaction?.contextFromMessageId
  const summary = foldedUpTo ? compaction.contextSummary : null
  // What was asked on this page has an id of the page's own.
  const isLastFolded = ({ id, serverId }: ChatItem) => (serverId ?? id) === foldedUpTo
  const live = foldedUpTo ? items.slice(items.findIndex(isLastFolded) + 1) : items
  const filled = live.filter(isInContext)
  const counted = contextLimit > 0 ? filled.slice(-Math.max(1, contextLimit)) : filled

  const text = sumOf(counted, textTokens)
  const media = sumOf(counted, mediaTokens)
  const summaryTokens = summary ? estimateTokens(summary) : 0
  return {
    count: counted.length + (summary ? 1 : 0),
    tokens: text + media + summaryTokens,
    messageCount: counted.length,
    hasSummary: Boolean(summary),
    textTokens: text,
    mediaTokens: media,
    summaryTokens,
    personaTokens: estimateTokens(systemPrompt),
  }
}
