/*
 * Checks a patch of conversation settings and builds the conversation that results from it. The
 * two steps are separate: `patchedConversation` checks nothing, so `checkConversationPatch` has to
 * pass first. Neither changes the conversation it is given.
 */
import type { Conversation, ConversationPatch } from '../../../core/api/types'
import { refusal } from '../../engine/errors'
import { assertContentAllowed } from '../../shared/checks'
import type { DemoState } from '../../state/types'

const MAX_NOTE_LENGTH = 2000
/**
 * Typed as unknown so that `includes` accepts whatever value a request brings.
 */
const REPLY_LENGTHS: readonly unknown[] = [null, 'short', 'standard', 'long']

const invalidSetting = (message: string) => refusal(400, 'INVALID_SETTING', message)

function checkRoleplay({ kind }: Conversation, message: string) {
  if (kind !== 'roleplay') throw refusal(400, 'ROLEPLAY_ONLY', message)
}

const isTooLong = (text: string | null | undefined) => (text?.length ?? 0) > MAX_NOTE_LENGTH

/**
 * Null and undefined are never outside, so a setting can be cleared or left out without meeting
 * its range.
 */
const isOutside = (value: number | null | undefined, isValid: (value: number) => boolean) =>
  typeof value === 'number' && !isValid(value)

/** What a conversation's settings may become. */
export function checkConversationPatch(
  { modelGroups }: DemoState,
  conversation: Conversation,
  patch: ConversationPatch,
): void {
  const { systemPrompt, roleplayMemory, replyLength, contextLimit, temperature, topP, modelGroupId } = patch
  if (isTooLong(systemPrompt)) throw invalidSetting(`角色设定不能超过 ${MAX_NOTE_LENGTH} 字`)
  // A null also counts as touching this setting, so it too is refused outside a roleplay
  // conversation.
  if (roleplayMemory !== undefined) {
    checkRoleplay(conversation, '只有角色会话有长期记忆')
    if (isTooLong(roleplayMemory)) throw invalidSetting(`长期记忆最长 ${MAX_NOTE_LENGTH} 字`)
    assertContentAllowed([roleplayMemory])
  }
  if (replyLength !== undefined) {
    checkRoleplay(conversation, '只有角色会话能调回复长度')
    if (!REPLY_LENGTHS.includes(replyLength)) {
      throw invalidSetting('replyLength 只能是 short / standard / long')
    }
  }
  if (isOutside(contextLimit, limit => Number.isInteger(limit) && limit >= 2 && limit <= 50)) {
    throw invalidSetting('上下文条数上限需为 2–50 的整数')
  }
  if (isOutside(temperature, value => value >= 0 && value <= 2)) throw invalidSetting('创造力需在 0–2 之间')
  if (isOutside(topP, value => value > 0 && value <= 1)) throw invalidSetting('回复多样性需在 (0,1] 之间')
  // The group the conversation already has is not looked up, so it can be sent back even after it
  // was hidden or archived.
  if (typeof modelGroupId === 'string' && modelGroupId !== conversation.modelGroupId) {
    const group = modelGroups.find(({ id }) => id === modelGroupId)
    if (!group?.visible || group.archivedAt !== null) throw refusal(404, 'GROUP_NOT_FOUND', '分组不存在')
  }
}

/** The conversation with its new settings. Pinning alone does not count as a change of it. */
export function patchedConversation(
  conversation: Conversation,
  { replyLength, ...patch }: ConversationPatch,
  now: string,
): Conversation {
  // An undefined value would overwrite the stored one when spread, so it is dropped; null stays
  // and clears the setting.
  const changes = Object.fromEntries(Object.entries(patch).filter(([, value]) => value !== undefined))
  // Two keys join to a text such as `pinned,topP`, which differs and renews `updatedAt`.
  const isPinningOnly = Object.keys(changes).join() === 'pinned'
  return {
    ...conversation,
    ...changes,
    ...(replyLength !== undefined && {
      roleplayReplyLength: replyLength === 'standard' ? null : replyLength,
    }),
    updatedAt: isPinningOnly ? conversation.updatedAt : now,
  }
}
