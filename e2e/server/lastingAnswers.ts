import type { QichuanApi } from '../../src/vNext/core/api/QichuanApi'
import type { ChatMessage } from '../../src/vNext/core/api/types'

/**
 * Answers that are written, stored and charged also when nobody reads them any more; only a cancellation ends
 * them. Their questions are stored at once, as on most real servers.
 */
export function withLastingAnswers(api: QichuanApi): QichuanApi {
  const running = new Map<string, AbortController>()
  const questions = new Map<string, ChatMessage>()
  return {
    ...api,
    conversations: {
      ...api.conversations,
      async messages(conversationId, query) {
        const page = await api.conversations.messages(conversationId, query)
        const asked = [...questions.values()].filter(question => question.conversationId === conversationId)
        return { ...page, items: [...page.items, ...asked] }
      },
    },
    chat: {
      async *stream(request, { idempotencyKey }) {
        const controller = new AbortController()
        const options = { idempotencyKey, signal: controller.signal }
        const createdAt = new Date().toISOString()
        for await (const event of api.chat.stream(request, options)) {
          const { requestId, type } = event
          running.set(requestId, controller)
          if (type === 'completed' || type === 'failed') questions.delete(requestId)
          else if (request.content) questions.set(requestId, questionOf(request, requestId, createdAt))
          yield event
        }
      },
      async cancel(requestId, key) {
        running.get(requestId)?.abort()
        await api.chat.cancel(requestId, key)
      },
    },
  }
}

const questionOf = (
  { conversationId, content }: { readonly conversationId: string; readonly content: string },
  requestId: string,
  createdAt: string,
): ChatMessage => ({
  id: `asked-${requestId}`,
  conversationId,
  role: 'user',
  content,
  status: 'completed',
  model: null,
  requestId,
  usage: null,
  createdAt,
})
