import type { Conversation } from '../../core/api/types'
import { many, pick, textAt, timeAt } from './many'

/** Pinned, kept out of memory and with every length of title; give a `kind` and `characterId` for role-play. */
export const conversation = (vary: Partial<Conversation> = {}, index = 0): Conversation => ({
  id: `conversation-${index}`,
  title: `${textAt(index)} ${index}`,
  model: index % 6 === 5 ? 'model-that-is-gone' : 'gpt-5.6-turbo',
  archived: false,
  pinned: index % 10 === 3,
  lastMessagePreview: pick([textAt(1), null], index),
  contextSummary: null,
  contextFromMessageId: null,
  systemPrompt: null,
  contextLimit: null,
  temperature: null,
  topP: null,
  streamEnabled: null,
  modelGroupId: null,
  memoryOff: index % 8 === 7,
  ...(vary.kind === 'roleplay' && { roleplayFrozenAt: index % 5 === 4 ? timeAt(index) : null }),
  createdAt: timeAt(index),
  updatedAt: timeAt(index),
  ...vary,
})
export const conversations = many(conversation)
