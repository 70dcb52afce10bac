import type { Conversation } from '../../core/api/types'
import { deviceStorage } from '../../core/storage/safe'
import { startOfLocalDay } from '../../shell/kit/format'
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

/** The groups that hold something; each keeps the order of the list. */
export function groupConversationsByTime(
  conversations: readonly Conversation[],
  now: number,
): ConversationGroup[] {
  // By the calendar: a day on which the clocks change has 23 or 25 hours.
  const daysAgo = (days: number) => new Date(startOfLocalDay(now)).setDate(new Date(now).getDate() - days)
  const starts = { today: daysAgo(0), yesterday: daysAgo(1), week: daysAgo(7) }
  const groups = new Map<ConversationGroupKey, Conversation[]>(GROUP_ORDER.map(key => [key, []]))
  for (const conversation of conversations) groups.get(groupOf(conversation, starts))?.push(conversation)
  return [...groups]
    .filter(([, members]) => members.length > 0)
    .map(([key, members]) => ({ key, conversations: members }))
}

function groupOf(
  { pinned, updatedAt }: Conversation,
  starts: Readonly<Record<'today' | 'yesterday' | 'week', number>>,
): ConversationGroupKey {
  if (pinned) return 'pinned'
  const time = Date.parse(updatedAt)
  if (time >= starts.today) return 'today'
  if (time >= starts.yesterday) return 'yesterday'
  return time >= starts.week ? 'week' : 'earlier'
}

const CONVERSATION_GROUPS_COLLAPSED_KEY = 'qc.wb.groups.collapsed'

export const readCollapsedConversationGroups = (): string[] => readTextList(CONVERSATION_GROUPS_COLLAPSED_KEY)

export function writeCollapsedConversationGroups(keys: Iterable<string>): void {
  deviceStorage.setJson(CONVERSATION_GROUPS_COLLAPSED_KEY, [...keys])
}
