import type { SuggestionChip } from '../../core/api/types'
import { setPromptHandoff } from '../../core/flags/handoffs'
import { acceptsLocalData } from '../../core/storage/caches'
import { openCachedPage } from '../../shell/kit/data/cachedPage'
import { isImageGenerationModel, isVideoGenerationModel } from '../../shell/kit/models'
import {
  pickPromptSuggestions,
  readCreationHabit,
  readRecentSuggestions,
  writeRecentSuggestions,
} from '../rules/suggestions'
import type { ChatActions } from '../state/chatState'
import type { ChatCore } from './chatCore'
import { type ChatFacts, isLoadingMessages, isSettled } from './chatFacts'
import { optionalData } from './presets'

/** The chips of an empty chat. They are chosen when it shows, and stay while it does. */
export function createSuggestions(core: ChatCore) {
  const { api, userId, openPage } = core
  const page = openCachedPage<{ items: SuggestionChip[] }>(userId, 'suggestions', true)
  let chosenFor: string | null = null

  const isEmptyChat = (facts: ChatFacts) =>
    facts.items.length === 0 &&
    !isLoadingMessages(facts) &&
    !facts.messagesError &&
    (facts.hasBootCache || isSettled(facts))

  /** Answers whether there are others than before. */
  function choose(): boolean {
    const facts = core.facts()
    const place = `${facts.conversation?.id ?? 'new'}#${facts.newChats}`
    if (place === chosenFor || !isEmptyChat(facts)) return false
    const offered = optionalData(page.read())?.items ?? []
    const suggestions = pickPromptSuggestions(offered, {
      recentIds: readRecentSuggestions(userId),
      rand: Math.random,
      hasImageModels: facts.models.some(isImageGenerationModel),
      hasVideoModels: facts.models.some(isVideoGenerationModel),
      habit: readCreationHabit(userId),
    })
    if (suggestions.length === 0) return false
    chosenFor = place
    core.change({ suggestions })
    return true
  }

  /** What was seen lately is not offered again soon. */
  function remember() {
    if (chosenFor === null || !acceptsLocalData(userId)) return
    writeRecentSuggestions(
      userId,
      core.facts().suggestions.map(({ id }) => id),
    )
  }

  const update = () => {
    if (choose()) remember()
  }

  // The first ones are there when the page is drawn.
  choose()

  const actions: Pick<ChatActions, 'mediaSuggestion'> = {
    mediaSuggestion({ category, prompt }) {
      const studio = category === 'video' ? 'videos' : 'images'
      setPromptHandoff(userId, studio, prompt)
      openPage(`/${studio}`)
    },
  }

  return {
    actions,
    start() {
      remember()
      const stops = [
        page.follow(),
        page.subscribe(update),
        core.onChange(update),
        page.load(() => api.suggestions.list()),
      ]
      update()
      return () => {
        for (const stop of stops) stop()
      }
    },
  }
}
