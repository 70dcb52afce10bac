import type { Preset, PresetList } from '../../core/api/types'
import { API_ERROR_CODES, isApiError } from '../../core/errors'
import { setScenePick, takeScenePick } from '../../core/flags/handoffs'
import { type CachedPageState, openCachedPage } from '../../shell/kit/data/cachedPage'
import { presetText } from '../rules/presetText'
import { draftLine, fillTemplate, templateVariables } from '../rules/quickCommands'
import type { ChatActions } from '../state/chatState'
import { type ChatCore, nextNonce, runOnce } from './chatCore'
import { type ChatFacts, isSettled, isTiedUp, modelForNewChat } from './chatFacts'
import type { ConversationView } from './conversationView'

type PresetActions = Pick<
  ChatActions,
  'pickScene' | 'openScenes' | 'retryPresets' | 'fillCommand' | 'dropCommand'
>

const isMissing = (error: unknown) => isApiError(error) && error.code === API_ERROR_CODES.NOT_FOUND

/** The data of a page that a backend need not have. */
export function optionalData<T>({ data, error, refreshError }: CachedPageState<T>): T | null {
  return isMissing(error ?? refreshError) ? null : (data ?? null)
}

/** The house's commands go into the composer, where the user reads them. A scene speaks to the model alone. */
const readable = (preset: Preset): Preset =>
  preset.kind === 'command' ? { ...preset, body: presetText(preset, preset.body) } : preset

/** Scenes and commands: the list, what is picked here, and what was picked on the scenes page. */
export function createPresets(core: ChatCore, view: ConversationView) {
  const { api, userId, openPage } = core
  const page = openCachedPage<PresetList>(userId, 'presets', true)
  const load = () => page.load(() => api.presets.list())

  function show() {
    const state = page.read()
    const { status, refreshError } = state
    core.change({
      presets: optionalData(state)?.items.map(readable) ?? [],
      presetsRefreshError: status === 'ready' && !isMissing(refreshError) ? refreshError : null,
    })
  }

  /** A scene is the new chat's system prompt, and its model where that is offered. */
  function withScene(
    facts: ChatFacts,
    scene: Preset | null,
  ): Pick<ChatFacts, 'activeScene' | 'activeModelId'> {
    const { conversation, models, activeModelId } = facts
    const wanted = models.find(({ id }) => id === scene?.defaultModel)?.id ?? activeModelId
    return { activeScene: scene, activeModelId: conversation ? wanted : modelForNewChat(facts, wanted) }
  }

  function startScene(scene: Preset) {
    if (!view.newChat()) return
    core.change(facts => ({
      ...withScene(facts, scene),
      newChatSettings: { ...facts.newChatSettings, systemPrompt: scene.body },
    }))
  }

  const insert = (command: string) =>
    core.change({ insertText: { nonce: nextNonce(core), text: draftLine(command) }, commandToFill: null })

  function takeCommand(command: Preset) {
    if (templateVariables(command.body).length > 0) core.change({ commandToFill: command })
    else insert(command.body)
  }

  /** A command that was picked on the scenes page and has not come to its conversation yet. */
  let pickedCommand: Preset | null = null
  let stopInserting = () => {}

  const insertPicked = runOnce(
    core,
    // Before the start data have chosen a conversation, a command would land in another one's composer.
    facts => isSettled(facts) && !isTiedUp(facts),
    () => {
      if (pickedCommand) takeCommand(pickedCommand)
      pickedCommand = null
    },
  )

  const takePick = runOnce(
    core,
    facts => !isTiedUp(facts) && page.read().status !== 'loading',
    () => {
      const pick = takeScenePick(userId)
      const preset = core.facts().presets.find(({ id, kind }) => id === pick?.presetId && kind === pick.kind)
      // A scene opens a chat of its own: whatever is typed from now on belongs there.
      if (preset?.kind === 'scene') startScene(preset)
      else if (preset) {
        pickedCommand = preset
        stopInserting = insertPicked()
      }
    },
  )

  const actions: PresetActions = {
    pickScene(scene) {
      if (isTiedUp(core.facts())) return
      core.select()
      core.change(facts => withScene(facts, scene))
      void view.updateSettings({ systemPrompt: scene?.body ?? null })
    },
    openScenes: tab => openPage('/scenes', { tab }),
    retryPresets() {
      page.requestRefresh()
      load()
    },
    fillCommand: ({ body }, values) => insert(fillTemplate(body, values)),
    dropCommand: () => core.change({ commandToFill: null }),
  }

  // What the device knows is there when the page is drawn.
  show()

  return {
    actions,
    start() {
      const stopFollowing = [page.follow(), page.subscribe(show)]
      const dropLoad = load()
      const stopWaiting = takePick()
      return () => {
        dropLoad()
        stopWaiting()
        stopInserting()
        for (const stop of stopFollowing) stop()
        // The next visit goes on with it.
        if (pickedCommand) setScenePick(userId, { presetId: pickedCommand.id, kind: 'command' })
      }
    },
  }
}
