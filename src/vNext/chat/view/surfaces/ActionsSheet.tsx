import {
  Brain,
  Copy,
  FileSpreadsheet,
  FileText,
  Hash,
  MessageSquareWarning,
  Pencil,
  Presentation,
  Quote,
  RefreshCw,
  TextCursor,
  Trash2,
  WandSparkles,
} from 'lucide-react'
import { type MouseEvent, type ReactNode, useState } from 'react'
import { useSession } from '../../../core/contexts'
import { isTeenMode } from '../../../core/flags/teenMode'
import { useI18n } from '../../../core/i18n/LanguageProvider'
import { useAction } from '../../../shell/kit/data/useAction'
import { classes, isRepeatedPress, Sheet, Spinner, useToast } from '../../../shell/kit/ui'
import { useComposer, useComposerState } from '../../composer/composerContext'
import { isComposerBusy } from '../../composer/composerState'
import { useMessageActions } from '../../message/messageActions'
import { isUnsent } from '../../message/messageRules'
import { quoteLines } from '../../rules/quickCommands'
import { readableText } from '../../rules/readableText'
import { useChatPage } from '../../state/chatPage'
import { useChat, useChatActions, useChatSnapshot } from '../../state/chatState'
import type { ExportKind } from '../documents/docFiles'
import { useDocDesk, useDocDeskState } from '../documents/useDocDesk'
import { useStory } from '../story/useStory'
import type { MessageSurfaceProps } from './messageSurface'

const EXPORTS = [
  { kind: 'docx', label: '导出 Word', Icon: FileText },
  { kind: 'pptx', label: '导出 PPT', Icon: Presentation },
  { kind: 'xlsx', label: '导出 Excel', Icon: FileSpreadsheet },
  { kind: 'md', label: '导出 Markdown', Icon: Hash },
] as const satisfies readonly { kind: ExportKind; label: string; Icon: unknown }[]

/** Everything that can be done with one message. */
export function ActionsSheet({ item, open }: MessageSurfaceProps) {
  const { t } = useI18n()
  const toast = useToast()
  const page = useChatPage()
  const composer = useComposer()
  const userId = useSession().user?.id
  const { regenerate, edit, copy, feedback } = useMessageActions()
  const { stage } = useStory()
  const isIdle = useChat(state => state.phase === 'idle')
  const canSend = useComposerState(state => !state.handingOver && !isComposerBusy(state)) && isIdle
  const hasCommands = useChat(state => state.commands.length > 0)

  const close = page.closeMessage
  const andClose = (act: () => void) => () => {
    close()
    act()
  }
  const copyText = async () => {
    if (await copy(item)) toast(t('已复制'))
  }
  const quote = () => {
    composer.insertLine(`${quoteLines(readableText(item))}\n\n`)
  }
  const remember = () => {
    if (isTeenMode(userId)) {
      close()
      toast(t('青少年模式下不能开启记忆'))
    } else page.openFor(item, 'remember')
  }

  return (
    <Sheet open={open} onClose={close} title={t('消息操作')}>
      <div className="qc-msg-menu" role="menu" aria-label={t('消息操作')}>
        <Entry
          icon={<RefreshCw size={18} className="qc-icon" />}
          label="在下方重新回答"
          disabled={!isIdle || !item.serverId}
          onSelect={andClose(() => regenerate(item))}
        />
        <Entry
          icon={<Pencil size={18} className="qc-icon" />}
          label="编辑"
          disabled={!item.serverId && !(isIdle && isUnsent(item))}
          onSelect={andClose(() => edit(item))}
        />
        <Entry
          icon={<Copy size={18} className="qc-icon" />}
          label="复制"
          onSelect={andClose(() => void copyText())}
        />
        <Entry
          icon={<TextCursor size={18} className="qc-icon" />}
          label="选择文字"
          onSelect={() => page.openFor(item, 'select')}
        />
        <Entry icon={<Quote size={18} className="qc-icon" />} label="引用" onSelect={andClose(quote)} />
        {stage === 'chat' && item.serverId && (
          <Entry icon={<Brain size={18} className="qc-icon" />} label="记住这个" onSelect={remember} />
        )}
        {hasCommands && (
          <Entry
            icon={<WandSparkles size={18} className="qc-icon" />}
            label="对这条：翻译、总结、润色…"
            disabled={!canSend}
            onSelect={() => page.openFor(item, 'command')}
          />
        )}
        {item.role === 'assistant' && (
          <>
            <ExportEntries item={item} />
            <Entry
              icon={<MessageSquareWarning size={18} className="qc-icon" />}
              label="反馈这条回答"
              onSelect={andClose(() => feedback(item))}
            />
          </>
        )}
        <DeleteEntry item={item} open={open} />
      </div>
    </Sheet>
  )
}

interface EntryProps {
  readonly icon: ReactNode
  /** A text key. */
  readonly label: string
  readonly onSelect: (event: MouseEvent) => void
  readonly disabled?: boolean
  readonly danger?: boolean
}

function Entry({ icon, label, onSelect, disabled, danger }: EntryProps) {
  const { t } = useI18n()
  return (
    <button
      type="button"
      role="menuitem"
      className={classes(danger && 'is-danger')}
      disabled={disabled}
      onClick={onSelect}
    >
      {icon}
      {t(label)}
    </button>
  )
}

function ExportEntries({ item }: Pick<MessageSurfaceProps, 'item'>) {
  const chat = useChatSnapshot()
  const page = useChatPage()
  const desk = useDocDesk()
  const busy = useDocDeskState(state => state.exportBusy)
  const run = async (kind: ExportKind) => {
    const isExported = await desk.exportAnswer(kind, chat().conversation?.title ?? '', readableText(item))
    // Another kind may still work.
    if (!isExported) return
    const { message } = page.store.getState()
    // Meanwhile the user may have gone on to another message.
    if (message?.item.id === item.id && message.surface === 'actions') page.closeMessage()
  }
  return EXPORTS.map(({ kind, label, Icon }) => (
    <Entry
      key={kind}
      icon={busy === kind ? <Spinner size={18} /> : <Icon size={18} className="qc-icon" />}
      label={label}
      disabled={busy !== null}
      onSelect={() => void run(kind)}
    />
  ))
}

function DeleteEntry({ item, open }: MessageSurfaceProps) {
  const { closeMessage } = useChatPage()
  const { deleteMessage } = useChatActions()
  const [isArmed, setIsArmed] = useState(false)
  if (!open && isArmed) setIsArmed(false)
  const remove = useAction({
    send: () => deleteMessage(item),
    onDone: isDeleted => isDeleted && closeMessage(),
  })

  const press = (event: MouseEvent) => {
    if (isArmed && isRepeatedPress(event)) return
    setIsArmed(!isArmed)
    if (isArmed) remove.run()
  }
  return (
    <Entry
      icon={remove.busy ? <Spinner size={18} /> : <Trash2 size={18} className="qc-icon" />}
      label={isArmed || remove.busy ? '再点确认删除（不可恢复）' : '删除'}
      danger
      disabled={remove.busy}
      onSelect={press}
    />
  )
}
