import type { QichuanApi } from '../../core/api/QichuanApi'
import type { Conversation, ConversationPatch } from '../../core/api/types'
import { answerOf, isMissing, removalOf } from '../../shell/kit/data/lostAnswer'

type Backend = Pick<QichuanApi, 'conversations'>

export const updateConversation = (
  { conversations }: Backend,
  id: string,
  patch: ConversationPatch,
): Promise<Conversation> =>
  answerOf(conversations.update(id, patch), async () => {
    const now = await conversations.get(id)
    return isAsWanted(now, patch) ? now : undefined
  })

export const removeConversation = ({ conversations }: Backend, id: string): Promise<void> =>
  removalOf(conversations.remove(id), () => isMissing(conversations.get(id)))

function isAsWanted(now: Conversation, { replyLength, ...patch }: ConversationPatch): boolean {
  const wanted: Partial<Conversation> = {
    ...patch,
    ...(replyLength !== undefined && {
      roleplayReplyLength: replyLength === 'standard' ? null : replyLength,
    }),
  }
  // What was never set may be missing, empty or off.
  return Object.entries(wanted).every(([name, value]) => (Reflect.get(now, name) || null) === (value || null))
}
