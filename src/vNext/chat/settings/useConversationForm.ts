import { useEffect, useState } from 'react'
import type { Conversation } from '../../core/api/types'
import { useI18n } from '../../core/i18n/LanguageProvider'
import { useLatest } from '../../shell/kit/data/useLatest'
import { useToast } from '../../shell/kit/ui'
import {
  type ChatSettings,
  type ChatSettingsPatch,
  useChat,
  useChatActions,
  useChatSnapshot,
} from '../state/chatState'
import { createSettingsSaver, type SettingsSaver } from './settingsSaver'

type SettingField =
  | 'title'
  | 'systemPrompt'
  | 'roleplayMemory'
  | 'roleplayReplyLength'
  | 'contextLimit'
  | 'temperature'
  | 'topP'

/** How the settings of one conversation are stored, each by itself. */
export interface ConversationForm {
  readonly saver: SettingsSaver<SettingField>
  update(patch: ChatSettingsPatch): Promise<boolean>
  rename(title: string): Promise<boolean>
}

function storedValue(
  conversation: Conversation | null,
  settings: ChatSettings,
  field: SettingField,
): string | number {
  switch (field) {
    case 'title':
      return conversation?.title ?? ''
    case 'systemPrompt':
      return (conversation ? conversation.systemPrompt : settings.systemPrompt) ?? ''
    case 'roleplayMemory':
      return conversation?.roleplayMemory ?? ''
    case 'roleplayReplyLength':
      return conversation?.roleplayReplyLength ?? 'standard'
    default:
      return settings[field]
  }
}

/** What is typed is stored with the conversation that the form stands for, also when it is closed at once. */
export function useConversationForm(open: boolean): ConversationForm {
  const { t } = useI18n()
  const toast = useToast()
  const { updateSettings, renameConversation } = useChatActions()
  const snapshot = useChatSnapshot()
  // Remains this form's own when the page moves on to another conversation and takes the form down.
  const own = useLatest(useChat(state => state.conversation))
  const onSaved = useLatest(() => toast(t('已保存')))

  const [form] = useState((): ConversationForm => {
    // A new chat that was left for another conversation is no more.
    const isGone = () => own.current === null && snapshot().conversation !== null
    return {
      saver: createSettingsSaver<SettingField>({
        stored: field => storedValue(own.current, snapshot().settings, field),
        onSaved: () => onSaved.current(),
      }),
      update: async patch => !isGone() && updateSettings(patch, own.current),
      rename: async title => own.current !== null && renameConversation(own.current, title),
    }
  })
  useEffect(() => {
    if (!open) return
    return () => form.saver.flush()
  }, [open, form])
  return form
}

/** Changes with the conversation, but not when the first message makes one of the new chat being set up. */
export function useFormKey(): number {
  const id = useChat(state => state.conversation?.id ?? null)
  const newChatId = useChat(state => state.newChatConversation?.id ?? null)
  const [form, setForm] = useState({ id, key: 0 })
  if (form.id !== id) {
    const isSameChat = [id, form.id].includes(null) && (id ?? form.id) === newChatId
    setForm({ id, key: form.key + (isSameChat ? 0 : 1) })
  }
  return form.key
}
