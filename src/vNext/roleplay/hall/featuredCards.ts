import type { RoleCard } from '../../core/api/types'

const MAX_FEATURED = 3
const MIN_FEATURED = 2

/** Who stands in front tonight: the first with a picture, unless that is one alone. */
export function pickFeaturedCards(plaza: readonly RoleCard[]): readonly RoleCard[] {
  const featured = plaza.filter(card => card.portraitUrl || card.avatarUrl).slice(0, MAX_FEATURED)
  return featured.length < MIN_FEATURED ? [] : featured
}
