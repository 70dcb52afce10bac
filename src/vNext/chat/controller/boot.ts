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
      const { sendWaiting, phase, followed } = core.facts()
      const canReplace = canApplyBootData({
        selectionChanged: !isUntouched(),
        pendingSendCount: core.turns.size,
        sendWaiting,
        // Looking for an answer ties the page to nothing; it begins anew with the fresh messages.
        phase: followed ? 'idle' : phase,
      })
      core.change(facts => ({
        boot: 'ready',
        ...offerIn(facts, data),
        conversationsCursor: data.conversations.nextCursor,
        ...(canReplace
          ? { ...wholeBoot(facts, data), ...changesSince(before, facts, data), visit: facts.visit + 1 }
          : missingParts(facts, data)),
        conversations: withChangesSince(before, facts, data.conversations.items),
        ...(isOpenedHere(facts) && { opening: null, ...openedMessages(facts, data) }),
      }))
    } catch (thrown) {
      if (latestRun !== thisRun) return
      const bootError = toApiError(thrown)
      core.change(facts => ({
        boot: 'failed',
        bootError,
        ...(isUntouched() && { visit: facts.visit + 1 }),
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

function wholeBoot(facts: ChatFacts, data: BootData): Partial<ChatFacts> {
  const { conversation, messages } = data
  return {
    conversation,
    items: toChatItems(messages.items),
    messagesCursor: messages.nextCursor,
    messagesError: null,
    opening: null,
    followed: null,
    phase: 'idle',
    activeModelId: (conversation && modelOf(conversation)) || modelForNewChat(offerIn(facts, data)),
  }
}

/** What the user changed while the start data were on their way. */
function changesSince(before: ChatFacts, facts: ChatFacts, { conversation }: BootData): Partial<ChatFacts> {
  if (facts.conversation?.id !== conversation?.id) return {}
  const kept = ['conversation', 'items', 'activeModelId'] as const
  return Object.fromEntries(kept.filter(key => facts[key] !== before[key]).map(key => [key, facts[key]]))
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

const openedMessages = ({ conversation }: ChatFacts, data: BootData): Partial<ChatFacts> =>
  conversation?.id === data.conversation?.id
    ? { items: toChatItems(data.messages.items), messagesCursor: data.messages.nextCursor }
    : {}

/** The user has acted: only what the page still lacks. */
function missingParts(facts: ChatFacts, data: BootData): Partial<ChatFacts> {
  const { activeScene, activeModelId, conversation } = facts
  const sceneModel = data.models.items.find(({ id }) => id === activeScene?.defaultModel)
  return {
    ...(!activeModelId && { activeModelId: modelForNewChat(offerIn(facts, data), sceneModel?.id) }),
    ...(conversation && conversation.id === data.conversation?.id && cursorBefore(facts, data.messages)),
  }
}
