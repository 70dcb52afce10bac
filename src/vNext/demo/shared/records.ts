/*
 * Finds a model or conversation in the state by id and returns the stored record itself, not a
 * copy, or throws a not-found error so that callers need not handle undefined.
 */
import type { Conversation } from '../../core/api/types'
import { notFoundError } from '../engine/errors'
import type { DemoState, StoredModel } from '../state/types'

export function requireModel({ models }: DemoState, modelId: string): StoredModel {
  const model = models.find(({ id }) => id === modelId)
  if (!model) throw notFoundError('模型')
  return model
}

export function requireConversation({ conversations }: DemoState, conversationId: string): Conversation {
  const conversation = conversations.find(({ id }) => id === conversationId)
  if (!conversation) throw notFoundError('会话')
  return conversation
}
