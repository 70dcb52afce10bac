import {
  createContext,
  type ReactNode,
  useContext,
  useEffect,
  useLayoutEffect,
  useMemo,
  useState,
} from 'react'
import type { Divination, Model } from '../../../core/api/types'
import { type DivinationState, divinationWorld, useDivinationSnapshot } from '../../../roleplay/divination'
import { useRoleplayCard } from '../../../roleplay/roleplayCard'
import { useRoleplayMedia } from '../../../roleplay/roleplayMedia'
import { useRoleplayStatus } from '../../../roleplay/roleplayStatus'
import { chooseTavernModel } from '../../../roleplay/tavernModels'
import { hasWorldTheme, setWorldTheme } from '../../../roleplay/worldTheme'
import { isChatClosed } from '../../rules/conversationRules'
import { type Stage, useChatPage } from '../../state/chatPage'
import { type ChatState, useChat, useChatActions } from '../../state/chatState'
import { offeredModels, type Story } from './story'

interface StoryContextValue extends Story {
  readonly chart: Divination | null
  readonly offered: readonly Model[]
}

const StoryContext = createContext<StoryContextValue | null>(null)

export function useStory(): StoryContextValue {
  const story = useContext(StoryContext)
  if (!story) throw new Error('The chat’s regions live inside a StoryProvider')
  return story
}

/** Who speaks in the open conversation, how the page is dressed for it, and which models it may use. */
export function StoryProvider({ children }: { readonly children: ReactNode }) {
  const conversation = useChat(state => state.conversation)
  const mode = useChat(state => state.mode)
  const answerCount = useChat(({ items }) => items.filter(isCompletedAnswer).length)
  const card = useRoleplayCard(conversation)
  const divination = useDivinationSnapshot(conversation, answerCount)
  const { src: avatarSrc } = useRoleplayMedia(card?.id ?? '', 'avatar', card?.avatarUrl)

  const isRoleplay = conversation?.kind === 'roleplay'
  const isTavern = isRoleplay && (divination.resolved ? divination.kind === null : mode === 'tavern')
  const stage: Stage = !isTavern ? 'chat' : card?.type === 'script' ? 'script' : 'tavern'
  const { offered, allowed } = useOfferedModels(divination, isTavern, card?.allowedModels)
  const name = card?.name
  const persona = useMemo(() => (name === undefined ? undefined : { name, avatarSrc }), [name, avatarSrc])

  // Until the card and the tavern have told what they allow, every model seems to be offered.
  const { enabled } = useRoleplayStatus()
  // A card that could not be loaded may allow what the tavern does not.
  const isCardKnown = !isTavern || card !== null
  useTavernModel(isRoleplay && divination.resolved && enabled, isCardKnown, offered, allowed)
  useWorld(divination)

  const page = useChatPage()
  // Before the first paint: the composer is dressed by it.
  useLayoutEffect(() => page.set({ stage }), [page, stage])

  const chart = divination.snapshot
  const story = useMemo(
    () => ({ isRoleplay, stage, card, persona, chart, offered }),
    [isRoleplay, stage, card, persona, chart, offered],
  )
  return <StoryContext value={story}>{children}</StoryContext>
}

const isCompletedAnswer = ({ role, status }: { role: string; status: string }): boolean =>
  role === 'assistant' && status === 'completed'

/** `allowed` are those of every price group; only the user's own group is offered. */
function useOfferedModels(
  { allowedModels }: DivinationState,
  isTavern: boolean,
  cardModels: readonly string[] = [],
): Record<'offered' | 'allowed', readonly Model[]> {
  const status = useRoleplayStatus()
  const models = useChat(state => state.models)
  const groups = useChat(state => state.groups)
  const activeGroupId = useChat(state => state.activeGroupId)
  const ofCard = cardModels.length > 0 ? cardModels : status.allowedModels
  return useMemo(() => {
    const lists = { models, divinationModels: allowedModels, tavernModels: isTavern ? ofCard : null }
    return {
      offered: offeredModels({ ...lists, groups, activeGroupId }),
      allowed: offeredModels({ ...lists, groups: null, activeGroupId: null }),
    }
  }, [models, groups, activeGroupId, allowedModels, isTavern, ofCard])
}

const isUnplayed = (state: ChatState): boolean =>
  !isChatClosed(state) && !state.items.some(({ role }) => role === 'user')

/** Keeps a role-play conversation on a model that it may use. */
function useTavernModel(
  isOfferKnown: boolean,
  isCardKnown: boolean,
  offered: readonly Model[],
  allowed: readonly Model[],
): void {
  const page = useChatPage()
  const { pickModel } = useChatActions()
  const { preferredModel, defaultModel } = useRoleplayStatus()
  const models = useChat(state => state.models)
  const activeModelId = useChat(state => state.activeModelId)
  // The copy of the last visit may be older than the model of the story.
  const isFresh = useChat(state => state.conversationsLoad === 'ready')
  const isKnown = isFresh || models.some(({ id }) => id === activeModelId)
  // Nobody has chosen the model that a new story begins with. Where the user's price group lacks it, another does.
  const isReplaceable = useChat(isUnplayed) && allowed.some(({ id }) => id === activeModelId)
  const decision = useMemo(
    () =>
      isOfferKnown && isKnown
        ? chooseTavernModel({
            activeModelId,
            pickerModels: offered,
            knownModelIds: isReplaceable ? [] : models.map(({ id }) => id),
            preferredModel,
            defaultModel,
          })
        : ({ action: 'keep' } as const),
    [isOfferKnown, isKnown, activeModelId, isReplaceable, offered, models, preferredModel, defaultModel],
  )
  useEffect(() => {
    page.set({ isModelBlocked: decision.action === 'blocked' && isCardKnown })
    if (decision.action === 'pick') pickModel(decision.id)
  }, [page, pickModel, decision, isCardKnown])
}

function useWorld({ kind, resolved }: DivinationState): void {
  const isLoading = useChat(state => state.loading)
  const isStarting = useChat(state => state.conversationsLoad === 'loading')
  // Whoever comes from a dark hall stays in its world until their own conversation is there.
  const [isDressed] = useState(hasWorldTheme)
  const isKnown = resolved && !isLoading && !(isDressed && isStarting)
  useEffect(() => {
    if (!isKnown) return
    // A moment later: what the hall handed over opens right after the start.
    const dressing = setTimeout(() => setWorldTheme(divinationWorld(kind)))
    return () => clearTimeout(dressing)
  }, [kind, isKnown])
  useEffect(() => () => setWorldTheme(null), [])
}
