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

/** The chips of an empty chat. They are drawn when it shows, and stay while it does. */
export function createSuggestions(core: ChatCore) {
  const { api, userId, openPage } = core
  const page = openCachedPage<{ items: SuggestionChip[] }>(userId, 'suggestions', true)
  let drawnFor: string | null = null

  const isEmptyChat = (facts: ChatFacts) =>
    facts.items.length === 0 &&
    !isLoadingMessages(facts) &&
    !facts.messagesError &&
    (facts.hasBootCache || isSettled(facts))

  function draw(facts: ChatFacts) {
    const place = `${facts.conversation?.id ?? 'new'}#${facts.newChats}`
    if (place === drawnFor || !isEmptyChat(facts)) return
    const offered = optionalData(page.read())?.items ?? []
    const suggestions = pickPromptSuggestions(offered, {
      recentIds: readRecentSuggestions(userId),
      rand: Math.random,
      hasImageModels: facts.models.some(isImageGenerationModel),
      hasVideoModels: facts.models.some(isVideoGenerationModel),
      habit: readCreationHabit(userId),
    })
    if (suggestions.length === 0) return
    drawnFor = place
    if (acceptsLocalData(userId)) {
      writeRecentSuggestions(
        userId,
        suggestions.map(({ id }) => id),
      )
    }
    core.change({ suggestions })
  }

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
      const stops = [
        page.follow(),
        page.subscribe(() => draw(core.facts())),
        core.onChange(draw),
        page.load(() => api.suggestions.list()),
      ]
      draw(core.facts())
      return () => {
        for (const stop of stops) stop()
      }
    },
  }
}
