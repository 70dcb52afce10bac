import { type KeyboardEvent, useEffect, useRef, useState } from 'react'
import type { Conversation } from '../../core/api/types'
import { useI18n } from '../../core/i18n/LanguageProvider'
import { Button, isComposing, TextInput } from '../../shell/kit/ui'
import type { RowActions } from './useConversationRows'

const TITLE_MAX_LENGTH = 120

interface RenameEditorProps {
  readonly conversation: Conversation
  readonly isBusy: boolean
  readonly actions: RowActions
}

export function RenameEditor({ conversation, isBusy, actions }: RenameEditorProps) {
  const { t } = useI18n()
  const [title, setTitle] = useState(conversation.title)
  const field = useRef<HTMLInputElement>(null)
  useEffect(() => {
    field.current?.focus()
    field.current?.select()
  }, [])

  const onKeyDown = (event: KeyboardEvent) => {
    if (event.key === 'Enter' && !isComposing(event)) actions.rename(conversation, title)
  }
  return (
    <div className="qc-conv-rename">
      <TextInput
        ref={field}
        small
        value={title}
        onChange={setTitle}
        onKeyDown={onKeyDown}
        maxLength={TITLE_MAX_LENGTH}
        aria-label={t('会话名称')}
      />
      <Button
        small
        variant="primary"
        disabled={isBusy || !title.trim()}
        onClick={() => actions.rename(conversation, title)}
      >
        {t('保存')}
      </Button>
      <Button small variant="ghost" onClick={actions.cancelRename}>
        {t('取消')}
      </Button>
    </div>
  )
}
