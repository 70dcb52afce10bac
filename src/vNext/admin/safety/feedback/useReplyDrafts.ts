import { useApi } from '../../../core/contexts'
import type { ApiError } from '../../../core/errors'
import { useI18n } from '../../../core/i18n/LanguageProvider'
import { useAction } from '../../../shell/kit/data/useAction'
import { useToast } from '../../../shell/kit/ui'
import { useUnsent } from '../../shared/useUnsent'

interface Reply {
  readonly feedbackId: string
  readonly content: string
}

/** By the id of the feedback. */
interface ReplyTexts {
  readonly texts: Readonly<Record<string, string>>
}

const NO_REPLIES: ReplyTexts = { texts: {} }

const withText =
  (feedbackId: string, text: string) =>
  ({ texts }: ReplyTexts): ReplyTexts => ({ texts: { ...texts, [feedbackId]: text } })

export interface ReplyDrafts {
  readonly textFor: (feedbackId: string) => string
  readonly write: (feedbackId: string, text: string) => void
  readonly send: (reply: Reply) => void
  readonly busy: boolean
  readonly error: ApiError | null
  readonly clearError: () => void
  /** A feedback whose reply has been written and not sent. */
  readonly unsentId: string | null
}

/**
 * Replies that are being written. Each stays with its feedback until it is sent: it reaches no other user, and one
 * whose answer was lost is not sent twice.
 */
export function useReplyDrafts(onSent: (feedbackId: string) => void): ReplyDrafts {
  const { t } = useI18n()
  const api = useApi()
  const toast = useToast()
  const { form, change, deliver } = useUnsent('feedback-reply', NO_REPLIES)
  const {
    run: send,
    busy,
    error,
    clearError,
  } = useAction({
    send: ({ feedbackId, content }: Reply) =>
      deliver({
        input: content,
        send: key => api.admin.createFeedbackReply(feedbackId, { content }, key),
        arrived: withText(feedbackId, ''),
        target: feedbackId,
      }),
    onDone: (_, { feedbackId }) => {
      toast(t('回复已发送，用户端会出现红点提醒'))
      onSent(feedbackId)
    },
    isRepeatable: true,
    inline: true,
  })
  return {
    textFor: id => form.texts[id] ?? '',
    write: (feedbackId, text) => {
      change(withText(feedbackId, text))
      clearError()
    },
    ...{ send, busy, error, clearError },
    unsentId: Object.keys(form.texts).find(id => form.texts[id]?.trim()) ?? null,
  }
}
