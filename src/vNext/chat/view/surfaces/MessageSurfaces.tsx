import { useState } from 'react'
import { cutText } from '../../../core/cutText'
import { useI18n } from '../../../core/i18n/LanguageProvider'
import { useAction } from '../../../shell/kit/data/useAction'
import { BusyButton, Button, Dialog, Field, TextArea } from '../../../shell/kit/ui'
import { useComposer } from '../../composer/composerContext'
import { QuickCommandSheet } from '../../composer/QuickCommandSheet'
import { RememberThisSheet } from '../../memory/RememberSheet'
import { draftWithQuote, fillTemplate } from '../../rules/quickCommands'
import { readableText } from '../../rules/readableText'
import { useChatPage, useChatPageState } from '../../state/chatPage'
import { useChat, useChatActions } from '../../state/chatState'
import { ActionsSheet } from './ActionsSheet'
import type { MessageSurfaceProps } from './messageSurface'
import './messageSurfaces.css'

const MEMORY_FALLBACK_CHARS = 60

/** What opens over one message. */
export function MessageSurfaces() {
  const message = useChatPageState(state => state.message)
  // The backend's id may arrive while the surface is open.
  const current = useChat(({ items }) => message && items.find(({ id }) => id === message.item.id))
  if (!message) return null
  const { surface } = message
  const item = current ?? message.item
  return (
    <>
      <ActionsSheet key={`actions ${item.id}`} item={item} open={surface === 'actions'} />
      <SelectDialog item={item} open={surface === 'select'} />
      <EditDialog key={`edit ${item.id}`} item={item} open={surface === 'edit'} />
      <Remember item={item} open={surface === 'remember'} />
      <ApplyCommand item={item} open={surface === 'command'} />
    </>
  )
}

function SelectDialog({ item, open }: MessageSurfaceProps) {
  const { t } = useI18n()
  const { closeMessage } = useChatPage()
  return (
    <Dialog open={open} onClose={closeMessage} title={t('选择文字')} width={640}>
      <pre className="qc-msg-select">{readableText(item)}</pre>
    </Dialog>
  )
}

function EditDialog({ item, open }: MessageSurfaceProps) {
  const { t } = useI18n()
  const { closeMessage } = useChatPage()
  const { editMessage } = useChatActions()
  const [text, setText] = useState(item.content)
  const [wasOpen, setWasOpen] = useState(open)
  if (wasOpen !== open) {
    setWasOpen(open)
    if (open) setText(item.content)
  }

  const save = useAction({
    send: () => editMessage(item, text),
    onDone: isSaved => isSaved && closeMessage(),
  })
  return (
    <Dialog
      open={open}
      onClose={closeMessage}
      dirty={text !== item.content}
      title={t('编辑消息')}
      width={560}
      closeDisabled={save.busy}
      footer={
        <>
          <Button small variant="ghost" disabled={save.busy} onClick={closeMessage}>
            {t('取消')}
          </Button>
          <BusyButton
            small
            variant="primary"
            busy={save.busy}
            disabled={!text.trim()}
            onClick={() => save.run()}
          >
            {t('保存')}
          </BusyButton>
        </>
      }
    >
      <Field
        label={t('消息内容')}
        hint={t('保存后新内容替换原文，并作为后续对话的上下文；图片与文件附件保持不变')}
      >
        <TextArea rows={6} value={text} onChange={setText} disabled={save.busy} />
      </Field>
    </Dialog>
  )
}

function Remember({ item, open }: MessageSurfaceProps) {
  const { closeMessage } = useChatPage()
  const conversationId = useChat(state => state.conversation?.id ?? null)
  return (
    <RememberThisSheet
      open={open}
      conversationId={conversationId}
      messageId={item.serverId ?? null}
      fallbackText={cutText(readableText(item).replace(/\s+/g, ' ').trim(), MEMORY_FALLBACK_CHARS)}
      onClose={closeMessage}
    />
  )
}

/** Sends a command about the message at once. */
function ApplyCommand({ item, open }: MessageSurfaceProps) {
  const { closeMessage } = useChatPage()
  const composer = useComposer()
  const commands = useChat(state => state.commands)
  const { openScenes } = useChatActions()
  if (commands.length === 0) return null
  return (
    <QuickCommandSheet
      open={open}
      mode="apply"
      commands={commands}
      onClose={closeMessage}
      onPick={(command, values) => {
        closeMessage()
        void composer.submit(draftWithQuote(fillTemplate(command.body, values), readableText(item)))
      }}
      onManage={() => {
        closeMessage()
        openScenes('command')
      }}
    />
  )
}
