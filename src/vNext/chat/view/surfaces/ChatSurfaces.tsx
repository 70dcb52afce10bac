import type { Preset } from '../../../core/api/types'
import { useApi } from '../../../core/contexts'
import { useI18n } from '../../../core/i18n/LanguageProvider'
import { setPreferredRoleplayModel, useRoleplayStatus } from '../../../roleplay/roleplayStatus'
import { TavernModelSheet } from '../../../roleplay/TavernModelSheet'
import { useToast } from '../../../shell/kit/ui'
import { useComposer } from '../../composer/composerContext'
import { QuickCommandSheet } from '../../composer/QuickCommandSheet'
import { MessageSearchSheet } from '../../list/MessageSearchSheet'
import { ModelPickerSheet } from '../../models/ModelPickerSheet'
import { draftLine, fillTemplate } from '../../rules/quickCommands'
import { ChatSettingsSheet } from '../../settings/ChatSettingsSheet'
import { ContextPanel } from '../../settings/ContextPanel'
import { useChatPage, useChatPageState } from '../../state/chatPage'
import { useChat, useChatActions } from '../../state/chatState'
import { useStory } from '../story/useStory'

/** The sheets of the page; each is opened through the ChatPage. */
export function ChatSurfaces() {
  const { close } = useChatPage()
  const surface = useChatPageState(state => state.surface)
  const { stage, offered } = useStory()
  const hasCommands = useChat(state => state.commands.length > 0)
  return (
    <>
      {stage === 'chat' ? (
        <ModelPickerSheet open={surface === 'models'} onClose={close} models={offered} />
      ) : (
        <TavernModels open={surface === 'models'} />
      )}
      <ContextPanel open={surface === 'context'} onClose={close} />
      <ChatSettingsSheet open={surface === 'settings'} onClose={close} />
      <MessageSearchSheet open={surface === 'search'} onClose={close} />
      {hasCommands && <Commands open={surface === 'commands'} />}
    </>
  )
}

function TavernModels({ open }: { readonly open: boolean }) {
  const { t } = useI18n()
  const api = useApi()
  const toast = useToast()
  const { close } = useChatPage()
  const { offered } = useStory()
  const { defaultModel, modelBlurbs } = useRoleplayStatus()
  const activeModelId = useChat(state => state.activeModelId)
  const { pickModel } = useChatActions()

  async function remember(modelId: string) {
    try {
      await api.roleplay.setModelPreference(modelId)
    } catch {
      // The choice holds for this conversation all the same.
      return
    }
    setPreferredRoleplayModel(modelId)
    toast(t('以后酒馆里的新对话都用它'))
  }
  return (
    <TavernModelSheet
      open={open}
      onClose={close}
      models={offered}
      activeModelId={activeModelId}
      defaultModelId={defaultModel}
      onPickModel={pickModel}
      blurbs={modelBlurbs}
      onRemember={modelId => void remember(modelId)}
    />
  )
}

function Commands({ open }: { readonly open: boolean }) {
  const { close } = useChatPage()
  const composer = useComposer()
  const commands = useChat(state => state.commands)
  const { openScenes } = useChatActions()
  const insert = (command: Preset, values: Readonly<Record<string, string>>) => {
    close()
    composer.insertLine(draftLine(fillTemplate(command.body, values)))
  }
  const manage = () => {
    close()
    openScenes('command')
  }
  return (
    <QuickCommandSheet
      open={open}
      mode="insert"
      commands={commands}
      onClose={close}
      onPick={insert}
      onManage={manage}
    />
  )
}
