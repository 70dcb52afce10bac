import { memo } from 'react'
import type { ChatItem } from '../../core/api/types'
import { useI18n } from '../../core/i18n/LanguageProvider'
import { useAppearance } from '../../shell/kit/theme/appearance'
import { classes } from '../../shell/kit/ui'
import { DocumentButtons } from './DocumentButtons'
import { MessageBody } from './MessageBody'
import { FailedQuestionRow, MessageErrorRow } from './MessageErrorRow'
import './message.css'
import { MessageFoot } from './MessageFoot'
import type { MessageItemProps } from './messageProps'
import { answerNotes, hasBubble } from './messageRules'
import { ReasoningPanel } from './ReasoningPanel'
import { restOutOfSight } from './restOutOfSight'
import { SourcesFold } from './SourcesFold'

/** One message. What depends on the running turn is read by the controls that need it. */
export const MessageItem = memo(function MessageItem(props: MessageItemProps) {
  const { item, flash, docActions } = props
  const { role, status, content, reasoning, sources, error } = item
  const { chatMode, meta } = useAppearance()
  const isAnswer = role === 'assistant'
  const isFailed = status === 'failed'
  const hasThoughts = isAnswer && Boolean(reasoning?.trim())
  const isThinking = hasThoughts && status === 'streaming' && content === ''

  return (
    <article
      ref={restOutOfSight}
      data-mid={item.id}
      className={classes(
        'qc-msg',
        isAnswer ? 'is-assistant' : 'is-user',
        isFailed && 'is-failed',
        flash && 'is-located',
        chatMode !== 'bubble' && `mode-${chatMode}`,
        !meta.showAvatar && 'no-avatar',
      )}
    >
      {hasThoughts && <ReasoningPanel text={reasoning ?? ''} streaming={isThinking} />}
      {/* The answer takes the place of its thoughts: an empty bubble below them would jump up. */}
      {hasBubble(item) && !isThinking && <MessageBody {...props} />}
      {isAnswer && status === 'completed' && docActions && <DocumentButtons {...docActions} />}
      {isAnswer && sources !== undefined && sources.length > 0 && <SourcesFold sources={sources} />}
      <AnswerNotes item={item} />
      {!isAnswer && isFailed && item.serverId && <FailedQuestionRow item={item} />}
      {isFailed && error && <MessageErrorRow item={item} error={error} />}
      <MessageFoot {...props} />
    </article>
  )
})

function AnswerNotes({ item }: { readonly item: ChatItem }) {
  const { t } = useI18n()
  return answerNotes(item).map(note => (
    <p key={note} className="qc-hint">
      {t(note)}
    </p>
  ))
}
