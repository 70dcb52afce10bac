import type { RoleplayMedium } from '../../../core/api/types'
import type { DemoContext } from '../../engine/context'
import { notFoundError, refusal } from '../../engine/errors'
import { mediaFile } from '../../media/clip'
import { pictureOfCard } from '../../media/pictures'
import type { DemoState, StoredCard } from '../../state/types'

const PICTURE = /^data:image\/(?:jpeg|png|webp);base64,./
const SOUND = /^data:audio\/(?:mpeg|mp3|wav|ogg|mp4|aac);base64,/

const invalidMedia = (message: string) => refusal(400, 'INVALID_ROLEPLAY_MEDIA', message)

export function checkPicture(dataUrl: string): void {
  if (!PICTURE.test(dataUrl)) throw invalidMedia('图片必须是 jpeg/png/webp')
}

export function checkSound(dataUrl: string): void {
  if (!SOUND.test(dataUrl)) throw invalidMedia('开场白语音必须是 mp3/wav')
}

const mediaKey = (cardId: string, kind: RoleplayMedium) => `${cardId}:${kind}`

export const hasStoredMedia = ({ roleplayMedia }: DemoState, { id }: StoredCard, kind: RoleplayMedium) =>
  roleplayMedia.has(mediaKey(id, kind))

export function storeMedia(
  { state, nowText }: DemoContext,
  card: StoredCard,
  kind: RoleplayMedium,
  dataUrl: string,
): void {
  state.roleplayMedia.set(mediaKey(card.id, kind), dataUrl)
  card.updatedAt = nowText()
}

export function dropMedia({ state, nowText }: DemoContext, card: StoredCard, kind: RoleplayMedium): void {
  state.roleplayMedia.delete(mediaKey(card.id, kind))
  card.updatedAt = nowText()
}

export function roleplayMediaFor(
  { roleplayMedia }: DemoState,
  card: StoredCard,
  kind: RoleplayMedium,
): string | null {
  return roleplayMedia.get(mediaKey(card.id, kind)) ?? drawnPicture(card, kind)
}

/** What a card shows until something is uploaded. A script's picture is its cover. */
function drawnPicture({ id, type }: StoredCard, kind: RoleplayMedium): string | null {
  const isShown = kind === 'portrait' || (kind === 'avatar' && type === 'character')
  return isShown ? pictureOfCard(id, type) : null
}

export async function roleplayMediaFile(
  state: DemoState,
  cardId: string,
  kind: RoleplayMedium,
): Promise<Blob> {
  const card = state.roleplay.cards.find(({ id }) => id === cardId)
  const address = card && roleplayMediaFor(state, card, kind)
  if (!address) throw notFoundError('内容')
  return mediaFile(address)
}
