import { memo, type ReactNode } from 'react'
import type { ChatItem } from '../../core/api/types'
import { useI18n } from '../../core/i18n/LanguageProvider'
import { useAppearance } from '../../shell/theme/appearance'
import { Chip, classes } from '../../shell/ui'
import { DocumentButtons } from './DocumentButtons'
import { MessageBody } from './MessageBody'
import { FailedQuestionRow, MessageErrorRow } from './MessageErrorRow'
import { MessageToolbar } from './MessageToolbar'
import './message.css'
import { useMessageActions } from './messageActions'
import type { MessageItemProps } from './messageProps'
import { answerMeta, answerNotes, hasAnswerMeta, hasBubble, questionMeta } from './messageRules'
import { ReasoningPanel } from './ReasoningPanel'
import { restOutOfSight } from './restOutOfSight'
import { SourcesFold } from './SourcesFold'

/** One message. What depends on the running turn is read by the controls that need it. */
export const MessageItem = memo(function MessageItem(props: MessageItemProps) {
  const { item, flash, toolbarVisible, docActions } = props
  const { role, status, content, reasoning, sources, error } = item
  const { chatMode, meta } = useAppearance()
  const isAnswer = role === 'assistant'
  const isFailed = status === 'failed'
  const isStreaming = status === 'streaming'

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
      {isAnswer && reasoning?.trim() && (
        <ReasoningPanel text={reasoning} streaming={isStreaming && content === ''} />
      )}
      {hasBubble(item) && <MessageBody {...props} />}
      {isAnswer && status === 'completed' && docActions && <DocumentButtons {...docActions} />}
      {isAnswer && sources !== undefined && sources.length > 0 && <SourcesFold sources={sources} />}
      <AnswerNotes item={item} />
      {!isAnswer && isFailed && item.serverId && <FailedQuestionRow item={item} />}
      {isFailed && error && <MessageErrorRow item={item} error={error} />}
      <MessageMeta {...props} />
      {!isStreaming && <ToolbarSwitch item={item} isOpen={toolbarVisible} />}
      {!isStreaming && toolbarVisible && <MessageToolbar item={item} />}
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

/** A tap on the message does the same; this is the way for keyboards and screen readers. */
function ToolbarSwitch({ item, isOpen }: { readonly item: ChatItem; readonly isOpen: boolean }) {
  const { t } = useI18n()
  const { toggleToolbar } = useMessageActions()
  return (
    <button type="button" className="qc-msg-reach" aria-expanded={isOpen} onClick={() => toggleToolbar(item)}>
      {t('消息操作')}
    </button>
  )
}

function MessageMeta({ item, modelName, toolbarVisible, roleplayPersona }: MessageItemProps) {
  const { t } = useI18n()
  const { meta } = useAppearance()
  // A story is read without figures, until one asks for them.
  if (roleplayPersona && !toolbarVisible) return null
  if (item.role === 'user') {
    return item.status !== 'failed' && <MetaLine parts={questionMeta(item, meta)} />
  }
  if (!hasAnswerMeta(item)) return null
  const stopped = item.status === 'cancelled' && <Chip tone="neutral">{t('已停止')}</Chip>
  return <MetaLine parts={answerMeta(item, modelName, meta)} lead={stopped} />
}

function MetaLine({ parts, lead }: { readonly parts: readonly string[]; readonly lead?: ReactNode }) {
  if (parts.length === 0 && !lead) return null
  return (
    <p className="qc-msg-meta">
      {lead}
      {parts.map(part => (
        <span key={part}>{part}</span>
      ))}
    </p>
  )
}
