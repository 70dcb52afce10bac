/*
 * Turns a stored card into four views, each spreading the one before and adding fields: public,
 * detail, owner, admin. A field added to the public view therefore also reaches the other three.
 * Counts and the user's own favourite are looked up in the role-play state on each call, not kept
 * on the card.
 */
import type { AdminRoleCard, OwnerRoleCard, RoleCard, RoleCardDetail } from '../../../core/api/types'
import type { DemoState, StoredCard } from '../../state/types'
import { hasStoredMedia, roleplayMediaFor } from './media'
import { playerRef } from './records'

const PREVIEW_LENGTH = 300
const PICTURE = 'image/jpeg'

/**
 * Adds the user's own favourite to the seeded number: a seed of 12 gives 13 once the card is in
 * favorites, and a card without a seed counts from 0.
 */
export const favoriteCount = ({ roleplay }: DemoState, { id }: StoredCard): number =>
  (roleplay.favoriteSeeds.get(id) ?? 0) + Number(roleplay.favorites.has(id))

/** A card as it hangs in the halls. */
export function publicCardView(state: DemoState, card: StoredCard): RoleCard {
  const { id, type, name, intro, tags, voiceId, createdAt, allowedModels } = card
  return {
    id,
    type,
    name,
    intro,
    tags,
    voiceId,
    wordCount: type === 'script' ? card.wordCount : null,
    official: card.userId === null,
    avatarUrl: roleplayMediaFor(state, card, 'avatar'),
    portraitUrl: roleplayMediaFor(state, card, 'portrait'),
    greetingAudioUrl: roleplayMediaFor(state, card, 'greeting'),
    createdAt,
    divinationKind: card.divinationKind ?? null,
    playerCount: state.roleplay.players.get(id) ?? 0,
    favoriteCount: favoriteCount(state, card),
    favorited: state.roleplay.favorites.has(id),
    ...(allowedModels && { allowedModels }),
  }
}

/**
 * Cuts the preview by code points, so an emoji at the 300th place is kept whole where a plain
 * string slice could halve it.
 */
export function cardDetailView(state: DemoState, card: StoredCard): RoleCardDetail {
  return {
    ...publicCardView(state, card),
    descriptionPreview: Array.from(card.description).slice(0, PREVIEW_LENGTH).join(''),
    firstMes: card.firstMes,
    scenario: card.scenario,
  }
}

export function ownerCardView(state: DemoState, card: StoredCard): OwnerRoleCard {
  const { description, mesExample, scriptText, status, review, publishRequest, updatedAt } = card
  return {
    ...cardDetailView(state, card),
    description,
    mesExample,
    scriptText,
    status,
    review,
    publishRequest,
    updatedAt,
  }
}

/**
 * Picture types follow the URLs already in the view; the greeting's type asks for stored media
 * instead.
 */
export function adminCardView(state: DemoState, card: StoredCard): AdminRoleCard {
  const view = ownerCardView(state, card)
  return {
    ...view,
    sortOrder: card.sortOrder,
    owner: card.userId === null ? null : playerRef(card.userId),
    avatarMime: view.avatarUrl ? PICTURE : null,
    portraitMime: view.portraitUrl ? PICTURE : null,
    greetingAudioMime: hasStoredMedia(state, card, 'greeting') ? 'audio/wav' : null,
  }
}
