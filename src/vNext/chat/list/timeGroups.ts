import type { Conversation } from '../../core/api/types'
import { deviceStorage } from '../../core/storage/safe'
import { startOfLocalDay } from '../../shell/format'
import { readTextList } from '../state/textList'

export const CONVERSATION_GROUP_LABELS = {
  pinned: '已置顶',
  today: '今天',
  yesterday: '昨天',
  week: '七天内',
  earlier: '更早',
} as const

export type ConversationGroupKey = keyof typeof CONVERSATION_GROUP_LABELS

export interface ConversationGroup {
  readonly key: ConversationGroupKey
  readonly conversations: readonly Conversation[]
}

const GROUP_ORDER = ['pinned', 'today', 'yesterday', 'week', 'earlier'] as const
const DAY_MS = 86_400_000

/** The groups that hold something; each keeps the order of the list. */
export function groupConversationsByTime(
  conversations: readonly Conversation[],
  now: number,
): ConversationGroup[] {
  const today = startOfLocalDay(now)
  const groups = new Map<ConversationGroupKey, Conversation[]>(GROUP_ORDER.map(key => [key, []]))
  for (const conversation of conversations) groups.get(groupOf(conversation, today))?.push(conversation)
  return [...groups]
    .filter(([, members]) => members.length > 0)
    .map(([key, members]) => ({ key, conversations: members }))
}

function groupOf({ pinned, updatedAt }: Conversation, today: number): ConversationGroupKey {
  if (pinned) return 'pinned'
  const time = Date.parse(updatedAt)
  if (time >= today) return 'today'
  if (time >= today - DAY_MS) return 'yesterday'
  return time >= today - 7 * DAY_MS ? 'week' : 'earlier'
}

const CONVERSATION_GROUPS_COLLAPSED_KEY = 'qc.wb.groups.collapsed'

export const readCollapsedConversationGroups = (): string[] => readTextList(CONVERSATION_GROUPS_COLLAPSED_KEY)

export function writeCollapsedConversationGroups(keys: Iterable<string>): void {
  deviceStorage.setJson(CONVERSATION_GROUPS_COLLAPSED_KEY, [...keys])
}
