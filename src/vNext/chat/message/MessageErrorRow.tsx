/*
 * Shows the ways out of a failure: compact the chat and retry, retry alone, or put the question
 * back into the input box. Message rules decide which of them fit the error, and one shared block
 * disables them all with its reason as the tooltip. The second row serves a question that has no
 * error of its own, so it offers its two ways unconditionally.
 */
import { CircleAlert } from 'lucide-react'
import type { ChatItem } from '../../core/api/types'
import { useI18n } from '../../core/i18n/LanguageProvider'
import { Button, isRepeatedPress } from '../../shell/kit/ui'
import { computeContextStats } from '../rules/contextStats'
import { useChat } from '../state/chatState'
import { useActionsBlock, useMessageActions } from './messageActions'
import { errorOffer, unsentQuestionOf } from './messageRules'

/** Compacting needs a question and an answer to fold. */
const MIN_COMPACTED_MESSAGES = 2

interface MessageErrorRowProps {
  readonly item: ChatItem
  readonly error: NonNullable<ChatItem['error']>
}

/** Why a message failed, and what can be done about it. */
export function MessageErrorRow({ item, error }: MessageErrorRowProps) {
  const { t } = useI18n()
  const { retry, compactAndRetry, edit } = useMessageActions()
  // The question to put back, which is not necessarily the failed item; without one the last
  // button is left out.
  const unsent = useChat(({ items }) => unsentQuestionOf(items, item))
  // Null when nothing stands in the way, otherwise the text key of the reason.
  const block = useActionsBlock()
  // Counts with an empty input text, so what is being typed plays no part. The selector yields a
  // yes or no, not the count: one message gives false, two or more give true.
  const canCompact = useChat(
    ({ items, conversation, settings }) =>
      computeContextStats(items, conversation, settings.contextLimit, '').messageCount >=
      MIN_COMPACTED_MESSAGES,
  )
  // Being able to compact is just one input; the error itself decides whether compacting, a retry
  // or a note is offered.
  const offer = errorOffer(error, canCompact)
  const reason = block === null ? undefined : t(block)

  // For retrying and putting back, a repeated press stops at the left side of the "or" and does
  // nothing, so a double tap cannot also hit the row that moves up. The reason is repeated as text
  // below when a retry is offered, because a tooltip is out of reach on touch screens.
  return (
    <div className="qc-msg-error">
      <div role="alert">
        <CircleAlert size={16} className="qc-icon" />
        <span>{error.message}</span>
        {offer.compact && (
          <Button
            small
            variant="primary"
            disabled={block !== null}
            title={reason}
            onClick={() => compactAndRetry(item)}
          >
            {t('压缩后重试')}
          </Button>
        )}
        {/* Either way the row goes, and the next one comes below the finger. */}
        {offer.retry && (
          <Button
            small
            disabled={block !== null}
            title={reason}
            onClick={event => isRepeatedPress(event) || retry(item)}
          >
            {t(offer.retry)}
          </Button>
        )}
        {unsent && (
          <Button
            small
            variant="ghost"
            disabled={block !== null}
            title={reason}
            onClick={event => isRepeatedPress(event) || edit(unsent)}
          >
            {t('恢复到输入框')}
          </Button>
        )}
      </div>
      {offer.retry && reason && <p className="qc-hint">{reason}</p>}
      {offer.note && <p className="qc-hint">{t(offer.note)}</p>}
    </div>
  )
}

/** A question that the server kept although its answer failed. */
export function FailedQuestionRow({ item }: { readonly item: ChatItem }) {
  const { t } = useI18n()
  const { retry, edit } = useMessageActions()
  // The same block as in the error row, so both kinds of row lock and unlock together.
  const block = useActionsBlock()
  const reason = block === null ? undefined : t(block)
  // The item is the question itself, so retrying and editing both take it directly.
  return (
    <div className="qc-msg-kept" role="status">
      <span>{t('上次未能完成回答，提问和附件已保留。')}</span>
      <Button small disabled={block !== null} title={reason} onClick={() => retry(item)}>
        {t('重新尝试此提问')}
      </Button>
      <Button small variant="ghost" disabled={block !== null} title={reason} onClick={() => edit(item)}>
        {t('恢复到输入框')}
      </Button>
    </div>
  )
}
