/*
 * Shows the settings of the current conversation in a sheet. The panel inside creates one form and
 * shares it between the text and the answer settings, while the background and the message details
 * do without it.
 */
import { useI18n } from '../../core/i18n/LanguageProvider'
import { Sheet } from '../../shell/kit/ui'
import { useChat } from '../state/chatState'
import { AnswerSettings } from './AnswerSettings'
import { BackgroundSetting } from './BackgroundSetting'
import './chatSettings.css'
import { ConversationTexts } from './ConversationTexts'
import { MessageDetails } from './MessageDetails'
import { useConversationForm, useFormKey } from './useConversationForm'

interface ChatSettingsSheetProps {
  readonly open: boolean
  readonly onClose: () => void
}

/** What holds for this conversation alone, and how its messages look on this device. */
export function ChatSettingsSheet({ open, onClose }: ChatSettingsSheetProps) {
  const { t } = useI18n()
  // Used as the panel's React key: when it changes, the panel is mounted anew and loses its local
  // state. Otherwise text typed or a slider dragged under the old key would go on hiding the
  // stored values.
  const formKey = useFormKey()
  return (
    <Sheet
      open={open}
      onClose={onClose}
      title={t('对话设置')}
      footnote={t('参数调整仅本次对话期间生效，每次进入会话恢复推荐值；身份设定随对话保存')}
    >
      <ConversationSettingsPanel key={formKey} open={open} />
    </Sheet>
  )
}

function ConversationSettingsPanel({ open }: { open: boolean }) {
  const { t } = useI18n()
  const isNewChat = useChat(state => state.conversation === null)
  const form = useConversationForm(open)
  return (
    <div className="qc-settings">
      {isNewChat && <p className="qc-hint">{t('新对话：以下设置将在发出第一条消息后自动应用')}</p>}
      <ConversationTexts form={form} />
      <AnswerSettings form={form} />
      <BackgroundSetting />
      <MessageDetails />
    </div>
  )
}
