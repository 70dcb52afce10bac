import type { Conversation } from '../../core/api/types'
import { forgetWithUser } from '../../core/userMemory'

// The backend keeps the model that a conversation began with. What the user has chosen since holds as long as the
// browser's page, or the next answer would be written, and charged, by another model than the last.
const picked = new Map<string, string>()
forgetWithUser(() => picked.clear())

export function rememberModel(conversation: Conversation | null, modelId: string): void {
  if (conversation) picked.set(conversation.id, modelId)
}

export const modelOf = ({ id, model }: Conversation): string => picked.get(id) ?? model
