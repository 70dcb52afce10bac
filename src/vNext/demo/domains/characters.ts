import type { QichuanApi } from '../../core/api/QichuanApi'
import type { DemoContext } from '../engine/context'
import { refusal } from '../engine/errors'
import { newestFirst } from '../engine/paging'
import { assertContentAllowed } from '../shared/checks'
import type { StoredCard } from '../state/types'
import { addLore, changeLore, loreOf, removeLore } from './cards/lore'
import { checkPicture, dropMedia, roleplayMediaFile, storeMedia } from './cards/media'
import { createPlayOperations } from './cards/play'
import { openRequest, settleRequest } from './cards/publishing'
import {
  addCard,
  assertRoleplayAttested,
  changeCard,
  checkCardTexts,
  findCard,
  isVisibleTo,
  removeCard,
} from './cards/records'
import { cardDetailView, favoriteCount, ownerCardView, publicCardView } from './cards/views'
import { createVoiceOperations, VOICES } from './cards/voice'

const MAX_SPOKEN_CHARS = 2000
const CHARACTER_OPENING = '你好呀。'

const scriptOpening = (name: string) => `*你翻开了《${name}》*\n准备好了就说「开始」，我来当你的游戏主持人。`

/** The halls, the user's own cards, and playing them. */
export function createCharactersDomain(context: DemoContext) {
  const { state, userId, begin, read, write, nowText } = context
  const { roleplay } = state

  const isOwn = (card: StoredCard) => card.userId === userId
  const findVisible = (cardId: string) => findCard(state, cardId, isVisibleTo(userId))
  const findOwn = (cardId: string, what?: string) => findCard(state, cardId, isOwn, what)

  /** What others could see is reviewed anew after every change. */
  const hide = (card: StoredCard) => {
    card.status = 'hidden'
  }

  return {
    roleplay: {
      ...createPlayOperations(context),
      ...createVoiceOperations(context),

      status: () =>
        read(() => {
          const { settings } = roleplay
          const { enabled, allowedModels, defaultModel, modelBlurbs } = settings
          return {
            enabled,
            scriptsEnabled: enabled && settings.scriptsEnabled,
            ugcUploadEnabled: enabled && settings.ugcUploadEnabled,
            ugcPublishEnabled: enabled && settings.ugcPublishEnabled,
            attested: roleplay.attestedAt !== null,
            voices: [...VOICES],
            tts: {
              available: true,
              pricePerKcharMicrounits: settings.ttsPricePerKcharMicrounits,
              maxChars: MAX_SPOKEN_CHARS,
            },
            allowedModels,
            defaultModel,
            preferredModel: roleplay.modelPreference,
            preferredModelUnavailable: null,
            modelBlurbs,
          }
        }),

      attest: () =>
        write(() => {
          roleplay.attestedAt ??= nowText()
          return { attestedAt: roleplay.attestedAt }
        }),

      setModelPreference: wanted =>
        write(() => {
          const model = wanted?.trim() || null
          const { allowedModels } = roleplay.settings
          if (model !== null && allowedModels.length > 0 && !allowedModels.includes(model)) {
            throw refusal(400, 'ROLEPLAY_MODEL_NOT_ALLOWED', '该模型不在酒馆可用名单内')
          }
          const isOnSale = state.models.some(({ id, status }) => id === model && status === 'available')
          if (model !== null && !isOnSale) throw refusal(422, 'MODEL_UNAVAILABLE', '模型当前不可用')
          roleplay.modelPreference = model
          return { model }
        }),

      plaza: type =>
        read(
          () => {
            // What users make of characters is for themselves alone.
            const isListed = (card: StoredCard) =>
              card.type === type && card.status === 'published' && (type === 'script' || card.userId === null)
            return newestFirst(roleplay.cards.filter(isListed))
              .sort((a, b) => a.sortOrder - b.sortOrder)
              .map(card => publicCardView(state, card))
          },
          { emptyValue: [] },
        ),

      mine: type =>
        read(
          () =>
            newestFirst(roleplay.cards.filter(card => card.type === type && isOwn(card))).map(card =>
              ownerCardView(state, card),
            ),
          { emptyValue: [] },
        ),

      detail: cardId =>
        read(() => {
          const card = findVisible(cardId)
          return isOwn(card) ? ownerCardView(state, card) : cardDetailView(state, card)
        }),

      favorite: (cardId, on) =>
        write(() => {
          const card = findVisible(cardId)
          if (on) roleplay.favorites.add(card.id)
          else roleplay.favorites.delete(card.id)
          return { favorited: on, favoriteCount: favoriteCount(state, card) }
        }),

      mediaContent: async (cardId, kind) => {
        await begin('roleplay.mediaContent')
        return roleplayMediaFile(state, cardId, kind)
      },

      createCharacter: body =>
        write(() => {
          assertRoleplayAttested(state)
          const { name, intro, description, scenario, firstMes, mesExample, tags, voiceId } = body
          const texts = { name, intro, description, scenario, firstMes, mesExample }
          checkCardTexts(texts)
          const card = addCard(
            context,
            { ...texts, type: 'character', tags, voiceId },
            { userId, opening: CHARACTER_OPENING },
          )
          return ownerCardView(state, card)
        }),

      createScript: ({ name, intro, scriptText, firstMes }) =>
        write(() => {
          assertRoleplayAttested(state)
          assertContentAllowed([name, intro, scriptText, firstMes])
          const card = addCard(
            context,
            { type: 'script', name, intro, description: intro, scriptText, firstMes },
            { userId, opening: scriptOpening(name) },
          )
          return { ...ownerCardView(state, card), reviewAction: 'pass' }
        }),

      update: (cardId, patch) =>
        write(() => {
          const card = findOwn(cardId)
          checkCardTexts(patch)
          changeCard(context, card, patch)
          hide(card)
          return ownerCardView(state, card)
        }),

      remove: cardId => write(() => removeCard(state, findOwn(cardId))),

      uploadMedia: (cardId, kind, dataUrl) =>
        write(() => {
          assertRoleplayAttested(state)
          const card = findOwn(cardId)
          checkPicture(dataUrl)
          storeMedia(context, card, kind, dataUrl)
          hide(card)
          return { ...ownerCardView(state, card), reviewAction: 'pass' }
        }),

      removeMedia: (cardId, kind) =>
        write(() => {
          assertRoleplayAttested(state)
          const card = findOwn(cardId)
          dropMedia(context, card, kind)
          return ownerCardView(state, card)
        }),

      requestPublish: cardId =>
        write(() => {
          assertRoleplayAttested(state)
          return { request: openRequest(context, findOwn(cardId, '剧本')) }
        }),

      withdrawPublish: requestId =>
        write(() => {
          const request = roleplay.publishRequests.find(own => own.id === requestId && own.userId === userId)
          const { summary } = settleRequest(context, request, {
            status: 'withdrawn',
            note: null,
            tooLate: '该申请已处理过，撤不回了',
          })
          return { request: summary }
        }),

      lore: cardId => read(() => [...loreOf(state, findOwn(cardId).id)]),

      createLore: (cardId, body) =>
        write(() => {
          assertRoleplayAttested(state)
          const card = findOwn(cardId)
          const entry = addLore(context, card.id, body)
          hide(card)
          return entry
        }),

      updateLore: (cardId, loreId, body) =>
        write(() => {
          assertRoleplayAttested(state)
          const card = findOwn(cardId)
          const entry = changeLore(context, card.id, loreId, body)
          hide(card)
          return entry
        }),

      deleteLore: (cardId, loreId) =>
        write(() => {
          const card = findOwn(cardId)
          removeLore(state, card.id, loreId)
          hide(card)
        }),
    },
  } satisfies Pick<QichuanApi, 'roleplay'>
}
