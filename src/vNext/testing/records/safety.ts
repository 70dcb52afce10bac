import type { AuditEntry, ModeratedVideo, ModerationAction, ModerationEvent } from '../../core/api/types'
import { pick, textAt, timeAt } from './many'
import { userRef } from './userRefs'

/** Refused, flagged and passed ones of every kind; some with pictures, one with a text of ten thousand signs. */
export function moderationEvent(vary: Partial<ModerationEvent> = {}, index = 0): ModerationEvent {
  const action: ModerationAction = pick(['block', 'flag', 'pass'], index)
  return {
    id: `event-${index}`,
    kind: pick(['chat', 'imggen', 'image_edit', 'video', 'roleplay', 'docedit'], index),
    action,
    content: index % 9 === 8 ? '渡口的灯亮了又灭。'.repeat(1100) : textAt(index),
    category: action === 'pass' ? null : '毒品',
    term: action === 'pass' ? null : '违规',
    matched: action === 'pass' ? [] : ['违规', textAt(3)],
    modelId: index % 4 === 3 ? null : 'gpt-5.6-turbo',
    conversationId: index % 2 === 0 ? `conversation-${index}` : null,
    requestId: `req-${index}`,
    createdAt: timeAt(index),
    user: userRef({}, index),
    images: index % 5 === 2 ? [{ id: 'image-0', mime: 'image/png' }] : [],
    ...vary,
  }
}

export function moderatedVideo(vary: Partial<ModeratedVideo> = {}, index = 0): ModeratedVideo {
  const status: ModeratedVideo['status'] = pick(['succeeded', 'processing', 'rejected', 'failed'], index)
  const isRefused = status === 'rejected' || status === 'failed'
  return {
    id: `task-${index}`,
    kind: status === 'rejected' ? 'rejected' : 'task',
    modelId: index % 5 === 4 ? null : 'sd_2.0_special_720p',
    prompt: index % 5 === 4 ? null : textAt(index),
    seconds: 8,
    status,
    errorCode: isRefused ? 'PROMPT_BLOCKED' : null,
    errorMessage: isRefused ? textAt(1) : null,
    costMicrounits: status === 'succeeded' ? 7_200_000 : null,
    videoId: status === 'succeeded' ? `video-${index}` : null,
    seriesId: null,
    createdAt: timeAt(index),
    completedAt: status === 'processing' ? null : timeAt(index),
    ...vary,
  }
}

/** Known and unknown actions, by people and by the system, with details of every depth. */
export const auditEntry = (vary: Partial<AuditEntry> = {}, index = 0): AuditEntry => ({
  id: `audit-${index}`,
  action: pick(['model.rename', 'wallet.adjust', 'user.disabled', 'an.action_of_tomorrow'], index),
  targetType: index % 5 === 4 ? null : 'user',
  targetId: index % 5 === 4 ? null : textAt(3),
  metadata: pick<AuditEntry['metadata']>(
    [
      { changes: { status: { from: 'active', to: 'suspended' } }, reason: textAt(1) },
      null,
      { amountMicrounits: -98_765_432_100, nested: { list: [1, null, { deep: true }] } },
      {},
    ],
    index,
  ),
  ipAddress: pick(['203.0.113.24', '2001:db8:85a3::8a2e:370:7334', null], index),
  createdAt: timeAt(index),
  actor: index % 6 === 5 ? null : userRef({}, index),
  ...vary,
})
