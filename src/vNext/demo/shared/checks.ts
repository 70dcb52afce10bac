import { isIpOrCidr, MAX_ALLOWED_IPS } from '../../core/ipRanges'
import { refusal } from '../engine/errors'
import type { DemoState } from '../state/types'
import { DEMO_MEMORY_DUE_AFTER, DEMO_MEMORY_MAX_CHARS } from './constants'

/** What the demo's content check refuses. */
export const BLOCKED_WORD = '违规'
const MAX_GROUP_BINDINGS = 50

/** The content check of what users write for role-play. */
export function assertContentAllowed(texts: readonly (string | null | undefined)[]): void {
  for (const text of texts) {
    const position = text?.indexOf(BLOCKED_WORD) ?? -1
    if (position >= 0) {
      throw refusal(
        400,
        'PROMPT_BLOCKED',
        `内容未通过机审：第 ${position + 1} 字起「${BLOCKED_WORD}」（演示）。请修改对应位置后重试`,
      )
    }
  }
}

/** The price group that a developer key may be bound to, or null for none. */
export function checkKeyGroup(state: DemoState, groupId: string | null | undefined): string | null {
  if (groupId === undefined || groupId === null) return null
  const group = state.modelGroups.find(({ id }) => id === groupId)
  if (!group || group.archivedAt !== null || !group.visible) {
    throw refusal(404, 'GROUP_NOT_FOUND', '分组不存在或已停用')
  }
  return group.id
}

/** The price groups to bind a user or an invitation to, by name. Hidden ones may be bound. */
export function resolveGroupBindings(
  state: DemoState,
  groupIds: readonly unknown[],
): { id: string; name: string }[] {
  const isValid = groupIds.every(id => typeof id === 'string') && new Set(groupIds).size === groupIds.length
  if (!isValid || groupIds.length > MAX_GROUP_BINDINGS) {
    throw refusal(400, 'INVALID_GROUP_IDS', `分组列表不合法：不能重复、最多 ${MAX_GROUP_BINDINGS} 个`)
  }
  return groupIds.map(groupId => {
    const group = state.modelGroups.find(({ id }) => id === groupId)
    if (!group || group.archivedAt !== null) throw refusal(400, 'GROUP_NOT_FOUND', '分组不存在或已停用')
    return { id: group.id, name: group.name }
  })
}

export function checkAllowedIps(list: readonly string[] | undefined): void {
  const unreadable = list?.filter(entry => !isIpOrCidr(entry)) ?? []
  if (unreadable.length > 0) {
    throw refusal(400, 'INVALID_ALLOWED_IPS', `这些 IP 无法识别：${unreadable.join('、')}`)
  }
  if (list && list.length > MAX_ALLOWED_IPS) {
    throw refusal(400, 'INVALID_ALLOWED_IPS', `IP 白名单最多 ${MAX_ALLOWED_IPS} 条`)
  }
}

export function normalizeMemoryText(text: string): string {
  const normalized = text.replace(/\s+/g, ' ').trim()
  if (normalized === '') throw refusal(400, 'INVALID_MEMORY', '记忆内容不能为空')
  if (normalized.length > DEMO_MEMORY_MAX_CHARS) {
    throw refusal(400, 'INVALID_MEMORY', `一条记忆最长 ${DEMO_MEMORY_MAX_CHARS} 字`)
  }
  return normalized
}

/** Two memories with the same key say the same. */
export const memoryMatchKey = (text: string) => text.toLowerCase().replace(/[\s\p{P}]+/gu, '')

/** Whether enough has been said in a chat since memories were last taken from it. */
export function isMemoryDue(state: DemoState, conversationId: string | null | undefined): boolean {
  const conversation = state.conversations.find(({ id }) => id === conversationId)
  if (!conversation || (conversation.kind ?? 'chat') !== 'chat' || conversation.memoryOff) return false
  if (!state.memorySettings.enabled || !state.memorySettings.auto) return false
  const counted = (state.messages.get(conversation.id) ?? []).filter(
    ({ role, status }) => (role === 'user' || role === 'assistant') && status !== 'failed',
  )
  return counted.length - (state.memoryCursors.get(conversation.id) ?? 0) >= DEMO_MEMORY_DUE_AFTER
}
