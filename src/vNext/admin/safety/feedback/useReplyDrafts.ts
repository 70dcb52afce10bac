import { useState } from 'react'
import { useApi } from '../../../core/contexts'
import type { ApiError } from '../../../core/errors'
import { useI18n } from '../../../core/i18n/LanguageProvider'
import { useAction } from '../../../shell/kit/data/useAction'
import { useToast } from '../../../shell/kit/ui'

interface Reply {
  readonly feedbackId: string
  readonly content: string
}

export interface ReplyDrafts {
  readonly textFor: (feedbackId: string) => string
  readonly write: (feedbackId: string, text: string) => void
  readonly send: (reply: Reply) => void
  readonly busy: boolean
  readonly error: ApiError | null
  readonly clearError: () => void
  /** Something is written that nobody has got yet. */
  readonly isHeld: boolean
}

/**
 * Replies that are being written. Each stays with its feedback until it is sent: it reaches no other user, and one
 * whose answer was lost is not sent twice.
 */
export function useReplyDrafts(onSent: (feedbackId: string) => void): ReplyDrafts {
  const { t } = useI18n()
  const api = useApi()
  const toast = useToast()
  const [drafts, setDrafts] = useState<ReadonlyMap<string, string>>(new Map())
  const write = (feedbackId: string, text: string) => {
    setDrafts(drafts => new Map(drafts).set(feedbackId, text))
    clearError()
  }
  const {
    run: send,
    busy,
    error,
    clearError,
  } = useAction({
    send: ({ feedbackId, content }: Reply, key) =>
      api.admin.createFeedbackReply(feedbackId, { content }, key),
    targetOf: ({ feedbackId }) => feedbackId,
    onDone: (_, { feedbackId }) => {
      toast(t('回复已发送，用户端会出现红点提醒'))
      write(feedbackId, '')
      onSent(feedbackId)
    },
    key: { name: 'feedback-reply', life: 'unchanged' },
    inline: true,
  })
  const isHeld = [...drafts.values()].some(text => text.trim() !== '')
  return { textFor: id => drafts.get(id) ?? '', write, send, busy, error, clearError, isHeld }
}
