import type { RoleCard } from '../../core/api/types'
import type { TranslateVars } from '../../core/i18n/translate'
import { formatGroupedNumber } from '../../shell/kit/format'
import {
  ALL_CATEGORY,
  type CategoryCount,
  countShelfCategories,
  FAVORITES_TAB,
  shelfCategoryOf,
} from './shelfCategories'

/** The shelf's tabs: everything, the favourites if there are any, and each category that has scripts. */
export function shelfTabs(shelf: readonly Pick<RoleCard, 'tags' | 'favorited'>[]): readonly CategoryCount[] {
  const favorites = shelf.filter(({ favorited }) => favorited).length
  return [
    { key: ALL_CATEGORY, count: shelf.length },
    ...(favorites > 0 ? [{ key: FAVORITES_TAB, count: favorites }] : []),
    ...countShelfCategories(shelf),
  ]
}

export function filterShelf(
  shelf: readonly RoleCard[],
  category: string,
  searched: string,
): readonly RoleCard[] {
  const query = searched.trim().toLowerCase()
  const has = (text: string | null) => text?.toLowerCase().includes(query) ?? false
  const isInCategory = ({ tags, favorited }: RoleCard) =>
    category === ALL_CATEGORY || (category === FAVORITES_TAB ? favorited : shelfCategoryOf(tags) === category)
  const isFound = ({ name, intro, tags }: RoleCard) => !query || has(name) || has(intro) || tags.some(has)
  return shelf.filter(script => isInCategory(script) && isFound(script))
}

/** How long a script is and how many have played it, as far as that is known. */
export function scriptMetaLabels(
  { wordCount, playerCount }: Pick<RoleCard, 'wordCount' | 'playerCount'>,
  t: (key: string, vars?: TranslateVars) => string,
): readonly string[] {
  return [
    ...(wordCount === null ? [] : [t('{n}千字', { n: Math.round(wordCount / 100) / 10 })]),
    ...(playerCount > 0 ? [t('{n} 人玩过', { n: formatGroupedNumber(playerCount) })] : []),
  ]
}
