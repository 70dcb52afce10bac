import type { AdminFeedbackItem, FeedbackReply } from '../../../core/api/types'
import { useApi } from '../../../core/contexts'
import { useI18n } from '../../../core/i18n/LanguageProvider'
import { useAsyncResource } from '../../../shell/kit/data/useAsyncResource'
import { formatDateTime } from '../../../shell/kit/format'
import {
  BusyButton,
  FieldError,
  Form,
  Loaded,
  Sheet,
  Skeleton,
  TextArea,
  useNarrow,
} from '../../../shell/kit/ui'
import './replySheet.css'
import type { ReplyDrafts } from './useReplyDrafts'

const FEEDBACK_REPLY_MAX = 2000

interface FeedbackReplySheetProps {
  readonly item: AdminFeedbackItem
  readonly open: boolean
  readonly onClose: () => void
  readonly drafts: ReplyDrafts
  /** The feedback with the number of its replies as it is now. */
  readonly onCounted: (item: AdminFeedbackItem) => void
}

export function FeedbackReplySheet({ item, open, onClose, drafts, onCounted }: FeedbackReplySheetProps) {
  const { t } = useI18n()
  const api = useApi()
  const isNarrow = useNarrow()
  const { id, replyCount } = item
  const { busy, error } = drafts
  const text = drafts.textFor(id)
  const content = text.trim()
  const history = useAsyncResource(
    async () => {
      const replies = await api.admin.feedbackReplies(id)
      // Colleagues may have answered since the list was loaded.
      if (replies.length !== replyCount) onCounted({ ...item, replyCount: replies.length })
      return replies
    },
    [api, id, replyCount],
    { keepDataOnError: true },
  )

  return (
    <Sheet
      open={open}
      onClose={onClose}
      title={t('回复反馈')}
      closeDisabled={busy}
      footnote={t('回复对用户可见（显示为「开发者」，不暴露账号）；可多次回复，用户暂不能追问')}
    >
      <blockquote className="qc-reply-to">
        <small>
          {item.userEmail ?? '—'} · {formatDateTime(item.createdAt)}
        </small>
        {item.content}
      </blockquote>
      <Loaded state={history} skeleton={<Skeleton height={64} radius={12} style={{ marginTop: 14 }} />}>
        {replies => replies.length > 0 && <ReplyHistory replies={replies} />}
      </Loaded>
      <Form className="qc-reply-form" onSubmit={() => content && drafts.send({ feedbackId: id, content })}>
        <TextArea
          rows={3}
          maxLength={FEEDBACK_REPLY_MAX}
          aria-label={t('回复')}
          placeholder={t('写点什么回复用户…')}
          // On a phone the keyboard would cover what is being answered.
          autoFocus={!isNarrow}
          readOnly={busy}
          value={text}
          onChange={text => drafts.write(id, text)}
        />
        {error && <FieldError>{error.message}</FieldError>}
        <div className="qc-reply-send">
          <span className="qc-num">{t('{n}/{max} 字', { n: content.length, max: FEEDBACK_REPLY_MAX })}</span>
          <BusyButton type="submit" variant="primary" busy={busy} disabled={content === ''}>
            {t('发送回复')}
          </BusyButton>
        </div>
      </Form>
    </Sheet>
  )
}

function ReplyHistory({ replies }: { readonly replies: readonly FeedbackReply[] }) {
  const { t } = useI18n()
  return (
    <ul className="qc-reply-history" aria-label={t('历史回复')}>
      {replies.map(({ id, authorEmail, createdAt, content }) => (
        <li key={id}>
          <small>
            {authorEmail ?? t('开发者')} · {formatDateTime(createdAt)}
          </small>
          {content}
        </li>
      ))}
    </ul>
  )
}
