import type { SuggestionChip } from '../../core/api/types'
import { deviceStorage } from '../../core/storage/safe'
import { readTextList } from '../state/textList'

export const SUGGEST_HABIT_KEY_PREFIX = 'qc.vnext.suggest.habit.'
export const SUGGEST_RECENT_KEY_PREFIX = 'qc.vnext.suggest.recent.'
export const MAX_RECENT_SUGGESTIONS = 18

export type CreationHabit = 'image' | 'video'

/** What the user made last. */
export function readCreationHabit(userId: string): CreationHabit | null {
  const stored = deviceStorage.get(SUGGEST_HABIT_KEY_PREFIX + userId)
  return stored === 'image' || stored === 'video' ? stored : null
}

export const setCreationHabit = (userId: string, habit: CreationHabit): void =>
  void deviceStorage.set(SUGGEST_HABIT_KEY_PREFIX + userId, habit)

/** The newest first. */
export const readRecentSuggestions = (userId: string): string[] =>
  readTextList(SUGGEST_RECENT_KEY_PREFIX + userId)

export function writeRecentSuggestions(userId: string, shown: readonly string[]): void {
  const earlier = readRecentSuggestions(userId).filter(id => !shown.includes(id))
  deviceStorage.setJson(
    SUGGEST_RECENT_KEY_PREFIX + userId,
    [...shown, ...earlier].slice(0, MAX_RECENT_SUGGESTIONS),
  )
}

/** Gives numbers from 0 up to, but without, 1. */
export type RandomSource = () => number

const drawOne = <T>(list: readonly T[], rand: RandomSource): T | undefined =>
  list[Math.min(list.length - 1, Math.floor(rand() * list.length))]

/** One that is neither on show nor seen lately; if need be, one seen lately. */
export function pickSuggestion(
  candidates: readonly SuggestionChip[],
  shownIds: readonly string[],
  recentIds: readonly string[],
  rand: RandomSource,
): SuggestionChip | undefined {
  const notShown = candidates.filter(({ id }) => !shownIds.includes(id))
  const fresh = notShown.filter(({ id }) => !recentIds.includes(id))
  return drawOne(fresh.length > 0 ? fresh : notShown, rand)
}

interface SuggestionOptions {
  readonly recentIds: readonly string[]
  readonly rand: RandomSource
  readonly hasImageModels: boolean
  readonly hasVideoModels: boolean
  readonly habit: CreationHabit | null
}

/** Up to three chips for an empty chat: two to talk or write about, one to make a picture or a video. */
export function pickPromptSuggestions(
  suggestions: readonly SuggestionChip[],
  { recentIds, rand, hasImageModels, hasVideoModels, habit }: SuggestionOptions,
): SuggestionChip[] {
  if (suggestions.length === 0) return []
  const of = (category: SuggestionChip['category']) => suggestions.filter(chip => chip.category === category)
  const texts = [...of('chat'), ...of('write')]
  const picked: SuggestionChip[] = []
  const pick = (candidates: readonly SuggestionChip[]) =>
    pickSuggestion(
      candidates,
      picked.map(({ id }) => id),
      recentIds,
      rand,
    )
  const add = (chip: SuggestionChip | undefined) => {
    if (chip) picked.push(chip)
  }

  const order = rand() < 0.5 ? (['chat', 'write'] as const) : (['write', 'chat'] as const)
  for (const category of order) add(pick(of(category)) ?? pick(texts))

  const kinds = (
    [
      ['image', hasImageModels],
      ['video', hasVideoModels],
    ] as const
  )
    .filter(([kind, hasModels]) => hasModels && of(kind).length > 0)
    .map(([kind]) => kind)
  const kind = kinds.find(candidate => candidate === habit) ?? drawOne(kinds, rand)
  add((kind && pick(of(kind))) ?? pick(texts))
  return picked
}
