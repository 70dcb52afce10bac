import type { RoleCardType, RoleplayMedium } from '../../../core/api/types'
import { dataUrlToBlob } from '../../engine/blobs'
import type { DemoContext } from '../../engine/context'
import { notFoundError, refusal } from '../../engine/errors'
import { makeDemoImageDataUrl } from '../../shared/artwork'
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

/** What a card shows until something is uploaded. */
const DRAWN_MEDIA: Readonly<
  Record<RoleCardType, { readonly [Kind in RoleplayMedium]?: (name: string) => string }>
> = {
  character: {
    avatar: name => makeDemoImageDataUrl(name, '512x512', 1),
    portrait: name => makeDemoImageDataUrl(name, '768x1024', 2),
  },
  script: { avatar: name => makeDemoImageDataUrl(`《${name}》`, '512x512', 3) },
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
  { id, type, name }: StoredCard,
  kind: RoleplayMedium,
): string | null {
  return roleplayMedia.get(mediaKey(id, kind)) ?? DRAWN_MEDIA[type][kind]?.(name) ?? null
}

export function roleplayMediaFile(state: DemoState, cardId: string, kind: RoleplayMedium): Blob {
  const card = state.roleplay.cards.find(({ id }) => id === cardId)
  const dataUrl = card && roleplayMediaFor(state, card, kind)
  if (!dataUrl) throw notFoundError('内容')
  return dataUrlToBlob(dataUrl)
}
