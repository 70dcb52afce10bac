import { Check, Drama, Ellipsis, Pin } from 'lucide-react'
import { memo, useEffect, useRef } from 'react'
import type { Conversation } from '../../core/api/types'
import { useI18n } from '../../core/i18n/LanguageProvider'
import { formatDateTime } from '../../shell/kit/format'
import { Chip, classes, IconButton } from '../../shell/kit/ui'
import { markdownToPlainText } from '../markdown/plainText'
import { RenameEditor } from './RenameEditor'
import { RowActionsPanel } from './RowActionsPanel'
import type { RowActions } from './useConversationRows'
import { useRowPress } from './useRowPress'

interface ConversationRowProps {
  readonly conversation: Conversation
  /** In place of the last message: the model's name. */
  readonly modelName: string | null
  readonly showsDemo: boolean
  readonly isActive: boolean
  /** Receives an answer just now. */
  readonly isLive: boolean
  /** Null outside the choosing of several. */
  readonly isPicked: boolean | null
  readonly unfolded: 'actions' | 'armed' | null
  readonly isRenaming: boolean
  readonly isBusy: boolean
  readonly actions: RowActions
}

/** One conversation. Hundreds stand in the list: a row renders only when its own values change. */
export const ConversationRow = memo(function ConversationRow(props: ConversationRowProps) {
  const { conversation, isActive, isPicked, unfolded, isRenaming, isBusy, actions } = props
  const { t } = useI18n()
  const { id, title } = conversation
  const isSelecting = isPicked !== null
  const more = useFocusAfter(unfolded !== null || isRenaming)
  const press = useRowPress({
    isLongPressOn: !isSelecting && !isBusy,
    onTap: () => (isSelecting ? actions.select(id) : actions.open(conversation)),
    onLongPress: () => actions.select(id),
  })
  if (isRenaming) return <RenameEditor conversation={conversation} isBusy={isBusy} actions={actions} />

  const choice = isSelecting && {
    role: 'checkbox',
    'aria-checked': isPicked,
    'aria-label': t('选择「{title}」', { title }),
  }
  return (
    <div className="qc-conv-entry">
      <div className={classes('qc-conv-item', isActive && 'is-active', isPicked && 'is-picked')}>
        <button
          type="button"
          className="qc-conv-open"
          aria-current={isActive ? 'true' : undefined}
          {...choice}
          {...press}
        >
          {isSelecting && (
            <i className="qc-conv-tick" aria-hidden="true">
              {isPicked && <Check size={13} className="qc-icon" />}
            </i>
          )}
          <RowText {...props} />
        </button>
        {!isSelecting && (
          <IconButton
            ref={more}
            small
            label={t('{title} 的更多操作', { title })}
            aria-expanded={unfolded !== null}
            onClick={() => actions.toggleUnfolded(id)}
          >
            <Ellipsis size={16} className="qc-icon" />
          </IconButton>
        )}
      </div>
      {unfolded && (
        <RowActionsPanel
          conversation={conversation}
          isArmed={unfolded === 'armed'}
          isBusy={isBusy}
          actions={actions}
        />
      )}
    </div>
  )
})

/** What was opened from a row may take the focus along as it goes: the row's button gets it back. */
function useFocusAfter(isOpen: boolean) {
  const opener = useRef<HTMLButtonElement>(null)
  useEffect(() => {
    if (!isOpen) return
    return () => {
      if (document.activeElement === document.body) opener.current?.focus({ preventScroll: true })
    }
  }, [isOpen])
  return opener
}

function RowText({ conversation, modelName, showsDemo, isLive }: ConversationRowProps) {
  const { t } = useI18n()
  const { title, pinned, kind, demo, lastMessagePreview, updatedAt } = conversation
  const second = modelName ?? markdownToPlainText(lastMessagePreview ?? '')
  return (
    <>
      <span className="qc-conv-line">
        {pinned && <Pin size={12} className="qc-icon qc-muted" role="img" aria-label={t('已置顶')} />}
        {kind === 'roleplay' && (
          <Drama size={13} className="qc-icon qc-muted" role="img" aria-label={t('角色会话')} />
        )}
        <span className="qc-conv-title qc-ellipsis">{title}</span>
        {showsDemo && demo && <Chip tone="neutral">{t('示例')}</Chip>}
        {isLive && <Chip tone="accent">{t('回复中')}</Chip>}
      </span>
      <span className="qc-conv-sub">
        <span className="qc-ellipsis">{second}</span>
        <time className="qc-conv-time" dateTime={updatedAt}>
          {formatDateTime(updatedAt)}
        </time>
      </span>
    </>
  )
}
