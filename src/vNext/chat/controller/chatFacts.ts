import type {
  ChatItem,
  Conversation,
  ConversationPatch,
  Model,
  ModelGroupList,
  ModelGroupView,
  OutgoingImage,
  Preset,
  SuggestionChip,
} from '../../core/api/types'
import type { ApiError } from '../../core/errors'
import type { BootCache } from '../../core/storage/caches'
import type { ChatMode } from '../../core/storage/keys'
import type { LoadError } from '../../shell/kit/data/loadError'
import { fallbackChatModelId } from '../../shell/kit/models'
import type { AskedTurn } from '../rules/askedTurns'
import { type ChatTuning, DEFAULT_CHAT_TUNING, effectiveSettings } from '../rules/chatDefaults'
import { itemsFromCache } from '../rules/chatItems'
import { pickDefaultModel } from '../rules/conversationRules'
import type { ChatPhase, ChatState } from '../state/chatState'
import { modelOf } from './pickedModels'

/** The first load of an open conversation's messages. */
export interface Opening {
  /** The copy of the last visit shows meanwhile. */
  readonly hasCopy: boolean
}

/** All that the controller keeps; what the page shows of it is made by a presenter. */
export interface ChatFacts {
  readonly mode: ChatMode
  /** How far the start data are. A failed start with a cached copy goes on with that copy. */
  readonly boot: 'loading' | 'ready' | 'failed'
  readonly bootError: ApiError | null
  readonly hasBootCache: boolean

  readonly visit: ChatState['visit']
  readonly conversation: Conversation | null
  readonly conversations: readonly Conversation[]
  readonly conversationsCursor: string | null
  readonly loadingMoreConversations: boolean
  readonly batchDelete: ChatState['batchDeletingConversations']
  readonly newChatConversation: ChatState['newChatConversation']
  readonly locateMessageId: string | null

  readonly models: readonly Model[]
  readonly modelGroups: ModelGroupList | null
  readonly defaultModelId: string | null
  readonly activeModelId: string
  readonly chosenGroupId: string | null
  readonly switchingGroupId: string | null

  readonly items: readonly ChatItem[]
  readonly messagesCursor: string | null
  readonly messagesError: ApiError | null
  readonly opening: Opening | null
  /** The load of older messages that is running; a newer one takes its place. */
  readonly olderLoad: object | null

  readonly phase: ChatPhase
  /** Their answers come by no line of this page, but are looked for; leaving them costs nothing. */
  readonly awaited: readonly AskedTurn[]
  readonly handedBack: ChatState['handedBack']
  readonly compacting: boolean
  readonly sendWaiting: boolean
  readonly banner: ApiError | null

  readonly autoCompact: boolean
  readonly tuning: ChatTuning
  /** What was set in a new chat, to be stored with the conversation that its first message makes. */
  readonly newChatSettings: ConversationPatch
  /** Raised by every new chat. */
  readonly newChats: number

  readonly presets: readonly Preset[]
  readonly presetsRefreshError: LoadError | null
  readonly activeScene: Preset | null
  readonly suggestions: readonly SuggestionChip[]
  readonly commandToFill: Preset | null
  readonly insertText: ChatState['insertText']
  readonly injectAttachments: readonly OutgoingImage[] | null
}

interface Start {
  readonly mode: ChatMode
  readonly cache: BootCache | null
  readonly conversation: Conversation | null
  /** The device's copy of a conversation's messages. */
  readonly copyOf: (conversationId: string) => readonly ChatItem[] | undefined
  readonly chosenGroupId: string | null
  readonly autoCompact: boolean
}

/** What the device still knows of the last visit. */
export function firstFacts(start: Start): ChatFacts {
  const { mode, cache, conversation, copyOf, chosenGroupId, autoCompact } = start
  const offer = {
    models: cache?.models ?? [],
    modelGroups: cache?.groups ?? null,
    defaultModelId: cache?.defaultModelId ?? null,
    chosenGroupId,
  }
  // The last page may have ended before the messages came.
  const lastItems = cache?.conversationId === conversation?.id ? cache?.items : undefined
  const copy = lastItems?.length ? lastItems : conversation && copyOf(conversation.id)
  return {
    mode,
    boot: 'loading',
    bootError: null,
    hasBootCache: cache !== null,
    visit: 0,
    conversation,
    conversations: cache?.conversations ?? [],
    conversationsCursor: null,
    loadingMoreConversations: false,
    batchDelete: null,
    newChatConversation: null,
    locateMessageId: null,
    ...offer,
    activeModelId: (conversation && modelOf(conversation)) || modelForNewChat(offer),
    switchingGroupId: null,
    items: conversation && copy ? itemsFromCache(copy) : [],
    messagesCursor: null,
    messagesError: null,
    opening: conversation && !copy ? { hasCopy: false } : null,
    olderLoad: null,
    phase: 'idle',
    awaited: [],
    handedBack: [],
    compacting: false,
    sendWaiting: false,
    banner: null,
    autoCompact,
    tuning: DEFAULT_CHAT_TUNING,
    newChatSettings: {},
    newChats: 0,
    presets: [],
    presetsRefreshError: null,
    activeScene: null,
    suggestions: [],
    commandToFill: null,
    insertText: null,
    injectAttachments: null,
  }
}

const groupIn = (groups: ModelGroupList | null, id: string | null | undefined): ModelGroupView | undefined =>
  groups?.items.find(group => group.id === id)

/** The price group that a turn uses: the conversation's own, else the user's choice, while they exist. */
export function sendGroupId({ conversation, modelGroups, chosenGroupId }: ChatFacts): string | null {
  const group = groupIn(modelGroups, conversation?.modelGroupId) ?? groupIn(modelGroups, chosenGroupId)
  return group?.id ?? null
}

type Offer = Pick<ChatFacts, 'models' | 'modelGroups' | 'chosenGroupId' | 'defaultModelId'>

/** The default model, or the given one, while the user's price group has it: the backend refuses any other there. */
export function modelForNewChat(
  { models, modelGroups, chosenGroupId, defaultModelId }: Offer,
  modelId = pickDefaultModel(models, defaultModelId),
): string {
  const offered = groupIn(modelGroups, chosenGroupId)?.models ?? []
  const isLacking = fallbackChatModelId(offered, modelId) !== null
  return isLacking ? pickDefaultModel(offered, defaultModelId) : modelId
}

export const activeSystemPrompt = ({
  conversation,
  newChatSettings,
}: ChatFacts): string | null | undefined =>
  conversation ? conversation.systemPrompt : newChatSettings.systemPrompt

export const isBusy = ({ phase, sendWaiting }: ChatFacts): boolean => phase !== 'idle' || sendWaiting

/** Whether something would be lost by going to another conversation. */
export const isTiedUp = (facts: ChatFacts): boolean =>
  facts.awaited.length > 0 ? facts.sendWaiting : isBusy(facts)

export const isLoadingMessages = ({ opening }: ChatFacts): boolean => opening?.hasCopy === false

/** The start data are there, or will not come and a cached copy serves. */
export const isSettled = ({ boot, hasBootCache }: ChatFacts): boolean =>
  boot === 'ready' || (boot === 'failed' && hasBootCache)

/** Answers the last result again while the arguments are the same, so that nothing renders for nothing. */
function keepLast<Args extends readonly unknown[], Result>(make: (...args: Args) => Result) {
  let last: { args: Args; result: Result } | null = null
  return (...args: Args): Result => {
    if (!last?.args.every((arg, index) => Object.is(arg, args[index]))) last = { args, result: make(...args) }
    return last.result
  }
}

export function createPresenter(): (facts: ChatFacts) => ChatState {
  const sorted = keepLast(
    (groups: ModelGroupList | null) => groups && [...groups.items].sort((a, b) => a.sortOrder - b.sortOrder),
  )
  const scenesOf = keepLast((presets: readonly Preset[]) => presets.filter(({ kind }) => kind === 'scene'))
  const commandsOf = keepLast((presets: readonly Preset[]) =>
    presets.filter(({ kind }) => kind === 'command'),
  )
  const settingsOf = keepLast(effectiveSettings)

  return facts => ({
    mode: facts.mode,
    loading: (facts.boot === 'loading' && !facts.hasBootCache) || isLoadingMessages(facts),
    loadError: facts.boot === 'failed' && !facts.hasBootCache ? facts.bootError : facts.messagesError,

    visit: facts.visit,
    conversation: facts.conversation,
    conversations: facts.conversations,
    conversationsLoad: facts.boot,
    conversationsHasMore: facts.conversationsCursor !== null,
    loadingMoreConversations: facts.loadingMoreConversations,
    batchDeletingConversations: facts.batchDelete,
    newChatConversation: facts.newChatConversation,
    locateMessageId: facts.locateMessageId,
    itemsFromCache: facts.opening?.hasCopy === true,

    models: facts.models,
    groups: sorted(facts.modelGroups),
    activeGroupId: sendGroupId(facts) ?? (facts.modelGroups?.defaultGroupId || null),
    switchingGroupId: facts.switchingGroupId,
    activeModelId: facts.activeModelId || null,

    items: facts.items,
    messagesHasMore: facts.messagesCursor !== null,
    loadingOlderMessages: facts.olderLoad !== null,
    phase: facts.phase,
    isTiedUp: isTiedUp(facts),
    compacting: facts.compacting,
    banner: facts.banner,
    handedBack: facts.handedBack,

    autoCompact: facts.autoCompact,
    settings: settingsOf(facts.tuning, activeSystemPrompt(facts)),

    suggestions: facts.suggestions,
    scenes: scenesOf(facts.presets),
    activeScene: facts.activeScene,
    commands: commandsOf(facts.presets),
    commandToFill: facts.commandToFill,
    presetsRefreshError: facts.presetsRefreshError,

    insertText: facts.insertText,
    injectAttachments: facts.injectAttachments,
  })
}
