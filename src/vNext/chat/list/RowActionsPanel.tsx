import {
  Bookmark,
  BookmarkX,
  Copy,
  ListChecks,
  type LucideIcon,
  Pencil,
  Pin,
  PinOff,
  Trash2,
} from 'lucide-react'
import { useEffect, useRef } from 'react'
import type { Conversation } from '../../core/api/types'
import { useI18n } from '../../core/i18n/LanguageProvider'
import { classes, isRepeatedPress } from '../../shell/kit/ui'
import type { RowActions, RowOperation } from './useConversationRows'

interface RowActionsPanelProps {
  readonly conversation: Conversation
  /** The next press on "delete" deletes. */
  readonly isArmed: boolean
  readonly isBusy: boolean
  readonly actions: RowActions
}

interface Action {
  readonly label: string
  readonly Icon: LucideIcon
  readonly onClick: () => void
  readonly disabled?: boolean
  readonly danger?: boolean
  readonly armed?: boolean
}

export function RowActionsPanel({ conversation, isArmed, isBusy, actions }: RowActionsPanelProps) {
  const { t } = useI18n()
  const { id, pinned, memoryOff, kind = 'chat' } = conversation
  const panel = useRef<HTMLDivElement>(null)
  // Under the last row in sight it would open out of sight.
  useEffect(() => {
    panel.current?.scrollIntoView?.({ block: 'nearest' })
  }, [])
  const operation = (name: RowOperation) => ({
    onClick: () => actions.run(name, conversation),
    disabled: isBusy,
  })
  const entries: Action[] = [
    { label: pinned ? '取消置顶' : '置顶', Icon: pinned ? PinOff : Pin, ...operation('togglePin') },
    ...(kind === 'chat'
      ? [
          {
            label: memoryOff ? '恢复记忆' : '本会话不用记忆',
            Icon: memoryOff ? Bookmark : BookmarkX,
            ...operation('toggleMemoryOff'),
          },
        ]
      : []),
    { label: 'cv.duplicateConversation', Icon: Copy, ...operation('duplicateConversation') },
    { label: '重命名', Icon: Pencil, onClick: () => actions.startRename(id) },
    { label: '多选', Icon: ListChecks, onClick: () => actions.select(id), disabled: isBusy },
    isArmed
      ? {
          label: '确认删除（不可恢复）',
          Icon: Trash2,
          danger: true,
          armed: true,
          ...operation('deleteConversation'),
        }
      : { label: '删除', Icon: Trash2, danger: true, onClick: () => actions.armDelete(id) },
  ]
  return (
    <div ref={panel} className="qc-conv-actions">
      {entries.map(({ label, Icon, onClick, disabled, danger, armed }) => (
        <button
          key={label}
          type="button"
          className={classes(danger && 'is-danger', armed && 'is-armed')}
          disabled={disabled}
          // A double press on "delete" has not read the question.
          onClick={event => !(armed && isRepeatedPress(event)) && onClick()}
        >
          <Icon size={15} className="qc-icon" />
          {t(label)}
        </button>
      ))}
    </div>
  )
}
