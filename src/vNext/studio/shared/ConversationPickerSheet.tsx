import type { Conversation } from '../../core/api/types'
import { useApi } from '../../core/contexts'
import { toApiError } from '../../core/errors'
import { useI18n } from '../../core/i18n/LanguageProvider'
import { useCachedResource } from '../../shell/kit/data/useCachedResource'
import { formatDateTime } from '../../shell/kit/format'
import { ErrorState, NewChatIcon, noop, Sheet, Skeleton, Spinner } from '../../shell/kit/ui'
import './conversationPicker.css'

export const NEW_CONVERSATION = 'new'

interface ConversationPickerSheetProps {
  readonly open: boolean
  /** The conversation that is being sent to, or "new": until then nothing can be pressed or closed. */
  readonly busyId?: string | null
  readonly onClose: () => void
  /** Null for a new one. */
  readonly onPick: (conversation: Conversation | null) => void
}

export function ConversationPickerSheet({
  open,
  busyId = null,
  onClose,
  onPick,
}: ConversationPickerSheetProps) {
  const { t } = useI18n()
  const isBusy = busyId !== null
  return (
    <Sheet
      open={open}
      title={t('发送到对话')}
      footnote={t('图片会放进所选对话的输入框，配上你的修改要求一起发送')}
      closeDisabled={isBusy}
      onClose={isBusy ? noop : onClose}
    >
      <ul className="qc-convpick" aria-label={t('选择对话')}>
        <li>
          <button type="button" disabled={isBusy} onClick={() => onPick(null)}>
            {busyId === NEW_CONVERSATION ? <Spinner size={18} /> : <NewChatIcon />}
            <b>{t('新对话')}</b>
          </button>
        </li>
        {open && <Conversations busyId={busyId} onPick={onPick} />}
      </ul>
    </Sheet>
  )
}

const SKELETONS = ['first', 'second', 'third'] as const

/** Lives only while the sheet is open, so that every opening loads the list anew. */
function Conversations({
  busyId,
  onPick,
}: Required<Pick<ConversationPickerSheetProps, 'busyId' | 'onPick'>>) {
  const { t } = useI18n()
  const api = useApi()
  const list = useCachedResource(null, () => api.conversations.list({ limit: 50 }), [api])
  if (list.status === 'error') {
    return (
      <li>
        <ErrorState error={toApiError(list.error)} onRetry={list.reload} />
      </li>
    )
  }
  if (list.status !== 'ready') {
    return SKELETONS.map(row => (
      <li key={row}>
        <Skeleton height={44} radius={8} />
      </li>
    ))
  }
  const { items } = list.data
  if (items.length === 0) return <li className="qc-hint">{t('还没有对话，选「新对话」即可开始')}</li>
  return items.map(conversation => (
    <li key={conversation.id}>
      <button type="button" disabled={busyId !== null} onClick={() => onPick(conversation)}>
        <span>{conversation.title || t('未命名对话')}</span>
        {busyId === conversation.id ? (
          <Spinner size={16} />
        ) : (
          <time dateTime={conversation.updatedAt}>{formatDateTime(conversation.updatedAt)}</time>
        )}
      </button>
    </li>
  ))
}
