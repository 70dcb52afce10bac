import type { ChatMessage, Conversation, ModelGroupList, ModelList, Page } from '../../core/api/types'
import { toApiError } from '../../core/errors'
import { translate } from '../../core/i18n/translate'
import { toChatItems } from '../rules/chatItems'
import { canApplyBootData } from '../rules/conversationRules'
import type { ChatCore } from './chatCore'
import { type ChatFacts, modelForNewChat } from './chatFacts'
import { MESSAGES_PER_PAGE } from './compaction'
import { chooseConversation, type SavedChoice } from './conversationChoice'
import { CONVERSATIONS_PER_PAGE, cursorBefore } from './conversationView'
import { modelOf } from './pickedModels'
import { showTalk } from './showTalk'

interface BootData {
  readonly models: ModelList
  readonly groups: ModelGroupList | null
  readonly conversations: Page<Conversation>
  readonly conversation: Conversation | null
  readonly messages: Page<ChatMessage>
}

const NO_MESSAGES: Page<ChatMessage> = { items: [], nextCursor: null }

async function loadBootData({ api, mode }: ChatCore, saved: SavedChoice): Promise<BootData> {
  const messagesOf = (id: string) => api.conversations.messages(id, { limit: MESSAGES_PER_PAGE })
  // Nearly always it is opened again: its messages need not wait for the list that says so.
  const likely = saved.conversationId
    ? { id: saved.conversationId, messages: messagesOf(saved.conversationId) }
    : null
  likely?.messages.catch(() => {
    // It may be gone. Where it is still wanted, the failure is met below.
  })
  const [models, conversations, groups] = await Promise.all([
    api.models.list(),
    api.conversations.list({ limit: CONVERSATIONS_PER_PAGE }),
    // Without price groups the chat works at the plain price.
    api.models.groups().catch(() => null),
  ])
  const conversation = chooseConversation(conversations.items, mode, saved)
  const messages = !conversation
    ? NO_MESSAGES
    : await (conversation.id === likely?.id ? likely.messages : messagesOf(conversation.id))
  return { models, groups, conversations, conversation, messages }
}

/** Loads the start data, and never takes away what the user has begun meanwhile. The latest run wins. */
export function createBoot(core: ChatCore, savedAtStart: SavedChoice) {
  let latestRun: object | null = null
  let hasToldOfFailure = false

  /** Once the page has shown a choice of its own, that one counts. */
  const savedChoice = (): SavedChoice =>
    core.hasSelected() || core.facts().boot === 'ready'
      ? { conversationId: core.facts().conversation?.id ?? null, isExplicit: true }
      : savedAtStart

  async function run(): Promise<void> {
    const thisRun = {}
    latestRun = thisRun
    const isUntouched = core.watchSelection()
    const saved = savedChoice()
    const before = core.facts()
    const { opening } = before
    /** A conversation that the start itself opens waits for this load alone. */
    const isOpenedHere = (facts: ChatFacts) => opening !== null && facts.opening === opening
    core.change({ boot: 'loading', bootError: null })
    try {
      const data = await loadBootData(core, saved)
      if (latestRun !== thisRun) return
      const { sendWaiting, phase, awaited } = core.facts()
      const canReplace = canApplyBootData({
        selectionChanged: !isUntouched(),
        sendWaiting,
        // Looking for an answer ties the page to nothing; it begins anew with the fresh messages.
        phase: awaited.length > 0 ? 'idle' : phase,
      })
      core.change(facts => ({
        boot: 'ready',
        ...offerIn(facts, data),
        conversationsCursor: data.conversations.nextCursor,
        ...(canReplace
          ? { ...wholeBoot(core, before, data), visit: facts.visit + 1 }
          : missingParts(facts, data)),
        conversations: withChangesSince(before, facts, data.conversations.items),
        ...(isOpenedHere(facts) && !canReplace && { opening: null, ...openedMessages(core, data) }),
      }))
    } catch (thrown) {
      if (latestRun !== thisRun) return
      const bootError = toApiError(thrown)
      core.change(facts => ({
        boot: 'failed',
        bootError,
        ...(isUntouched() && { visit: facts.visit + 1 }),
        ...(!facts.conversation && facts.items.length === 0 && showTalk(core, null, { stored: [] })),
        ...(isOpenedHere(facts) && { opening: null, messagesError: bootError }),
      }))
      if (!core.facts().hasBootCache || hasToldOfFailure) return
      hasToldOfFailure = true
      core.toast(translate('刷新失败，正在展示上次的内容'))
    }
  }

  return {
    run,
    drop: () => {
      latestRun = null
    },
  }
}

const offerIn = ({ chosenGroupId }: ChatFacts, { models, groups }: BootData) => ({
  models: models.items,
  modelGroups: groups,
  defaultModelId: models.defaultModelId,
  chosenGroupId,
})

/** What the user changed while the start data were on their way stays. */
function wholeBoot(core: ChatCore, before: ChatFacts, data: BootData): Partial<ChatFacts> {
  const { conversation, messages } = data
  const facts = core.facts()
  const isOpen = facts.conversation?.id === conversation?.id
  const isChanged = (key: 'conversation' | 'items' | 'activeModelId') => isOpen && facts[key] !== before[key]
  const model = (conversation && modelOf(conversation)) || modelForNewChat(offerIn(facts, data))
  return {
    ...(!isChanged('conversation') && { conversation }),
    ...(!isChanged('items') &&
      showTalk(core, conversation?.id ?? null, { stored: toChatItems(messages.items) })),
    ...(!isChanged('activeModelId') && { activeModelId: model }),
    messagesCursor: messages.nextCursor,
    messagesError: null,
    opening: null,
  }
}

/** The fresh list with what the user made, changed and removed while it was on its way. */
function withChangesSince(
  before: ChatFacts,
  { conversation: open, conversations: shown }: ChatFacts,
  fresh: readonly Conversation[],
): readonly Conversation[] {
  const inList = (list: readonly Conversation[], id: string) => list.find(other => other.id === id)
  const isRemoved = (id: string) => inList(before.conversations, id) && !inList(shown, id)
  const isOpened = ({ id }: Conversation) => id === open?.id && open !== before.conversation
  const isMade = (conversation: Conversation) =>
    !inList(fresh, conversation.id) &&
    (isOpened(conversation) || !inList(before.conversations, conversation.id))
  const kept = fresh.flatMap(conversation => {
    const own = inList(shown, conversation.id)
    if (isRemoved(conversation.id)) return []
    return own && own !== inList(before.conversations, conversation.id) ? own : conversation
  })
  return [...shown.filter(isMade), ...kept]
}

function openedMessages(core: ChatCore, { conversation, messages }: BootData): Partial<ChatFacts> {
  const id = core.facts().conversation?.id
  if (id !== conversation?.id) return {}
  const talk = showTalk(core, id ?? null, { stored: toChatItems(messages.items) })
  return { ...talk, messagesCursor: messages.nextCursor }
}

/** The user has acted: only what the page still lacks. */
function missingParts(facts: ChatFacts, data: BootData): Partial<ChatFacts> {
  const { activeScene, activeModelId, conversation } = facts
  const sceneModel = data.models.items.find(({ id }) => id === activeScene?.defaultModel)
  return {
    ...(!activeModelId && { activeModelId: modelForNewChat(offerIn(facts, data), sceneModel?.id) }),
    ...(conversation && conversation.id === data.conversation?.id && cursorBefore(facts, data.messages)),
  }
}
