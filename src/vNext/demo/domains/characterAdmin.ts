/*
 * Joins the card helpers into the console's role-play operations. Most calls run inside read or
 * write from the context: a write finds its card, checks the input, changes the stored objects in
 * place and answers with a view built afterwards. Checks come before changes, so a refused call
 * leaves the card as it was. Publish requests are settled by a shared helper, and approval then
 * also publishes the card.
 */
import type { BatchOutcome, RoleCardStatus, RoleCardType } from '../../core/api/types'
import type { ApiPart } from '../engine/api'
import type { DemoContext } from '../engine/context'
import { refusal } from '../engine/errors'
import { EMPTY_PAGE } from '../engine/paging'
import { DEMO_VOICE_CLIP } from '../media/tone'
import { cardPage } from './cards/library'
import { addLore, changeLore, loreOf, removeLore } from './cards/lore'
import { checkPicture, checkSound, roleplayMediaFile, storeMedia } from './cards/media'
import { settleRequest } from './cards/publishing'
import { addCard, changeCard, checkCardTexts, findCard, removeCard } from './cards/records'
import { roleplaySettingsView, updateRoleplaySettings } from './cards/settings'
import { adminCardView } from './cards/views'

/**
 * Becomes the first message of an official card that is created without one.
 */
const OPENING = '（未填开场白）'
const ALREADY_SETTLED = '该申请已处理过'

/** The role-play desk of the console: settings, every card, and what users want published. */
export function createCharacterAdminDomain(context: DemoContext) {
  const { state, begin, read, write, writeOnce } = context
  // Held for the life of the domain: fields of this object may be replaced, as frozen is below,
  // but replacing state.roleplay itself would leave these operations on the old one.
  const { roleplay } = state

  const countCards = (type: RoleCardType, status: RoleCardStatus) =>
    roleplay.cards.filter(card => card.type === type && card.status === status).length

  // Gives undefined for an unknown id and leaves that case to settleRequest.
  const findRequest = (requestId: string) => roleplay.publishRequests.find(({ id }) => id === requestId)

  // Reports an unknown card as an outcome where findCard would throw, since one throw would end
  // the whole batch. Any action but delete and publish hides the card.
  function changeOne(id: string, action: string): BatchOutcome {
    const card = roleplay.cards.find(card => card.id === id)
    if (!card) return { id, ok: false, error: '内容不存在' }
    if (action === 'delete') removeCard(state, card)
    else card.status = action === 'publish' ? 'published' : 'hidden'
    return { id, ok: true }
  }

  return {
    admin: {
      roleplayOverview: () =>
        read(() => {
          // One entry for each clip paid for; replays add none, so the sum below counts each
          // payment once.
          const clips = [...roleplay.ttsByMessage.values()]
          const frozen = roleplay.frozen.length
          // The demo keeps a single attestation time, so the number of attested users is 0 or 1.
          // Both frozen figures come from the same list.
          return {
            characters: {
              published: countCards('character', 'published'),
              hidden: countCards('character', 'hidden'),
            },
            scripts: {
              published: countCards('script', 'published'),
              hidden: countCards('script', 'hidden'),
              ugc: roleplay.cards.filter(({ type, userId }) => type === 'script' && userId !== null).length,
            },
            pendingRequests: roleplay.publishRequests.filter(({ status }) => status === 'pending').length,
            attestedUsers: roleplay.attestedAt === null ? 0 : 1,
            moderation7d: { flagged: 2, blocked: 0 },
            tts: {
              count: clips.length,
              revenueMicrounits: clips.reduce((sum, { costMicrounits }) => sum + costMicrounits, 0),
            },
            fuse: { frozenConversations: frozen, frozen24h: frozen, cardsHidden24h: 0 },
            settings: roleplaySettingsView(state),
          }
        }),

      roleplaySettings: () => read(() => roleplaySettingsView(state)),

      updateRoleplaySettings: patch =>
        write(() => {
          // The view is built after the update, so the answer shows the values as stored, not as
          // sent.
          updateRoleplaySettings(state, patch)
          return roleplaySettingsView(state)
        }),

      roleplayCards: (type, query) =>
        read(() => cardPage(state, type, query), { emptyValue: { ...EMPTY_PAGE, total: 0 } }),

      // Repeating the key with the same body returns the first card, so a call sent twice makes
      // one card.
      createRoleplayCard: (body, key) =>
        writeOnce('admin.roleplay.create', key, body, () => {
          checkCardTexts(body)
          // A userId of null is what makes the card official.
          return adminCardView(state, addCard(context, body, { userId: null, opening: OPENING }))
        }),

      updateRoleplayCard: (cardId, patch) =>
        write(() => {
          const card = findCard(state, cardId)
          checkCardTexts(patch)
          // Stops only a user's own character from being published; a user's script and official
          // cards pass. It stands before changeCard, so the other fields of a refused patch are
          // not stored either.
          if (patch.status === 'published' && card.type === 'character' && card.userId !== null) {
            throw refusal(400, 'ROLEPLAY_USER_CARD_NO_PUBLISH', '用户自建角色卡仅限本人使用，不能上架')
          }
          changeCard(context, card, patch)
          // Only a missing value keeps the old order: 0 is a valid place and would be lost with a
          // plain "or".
          card.sortOrder = patch.sortOrder ?? card.sortOrder
          card.status = patch.status ?? card.status
          return adminCardView(state, card)
        }),

      deleteRoleplayCard: cardId => write(() => removeCard(state, findCard(state, cardId))),

      uploadRoleplayMedia: (cardId, kind, dataUrl) =>
        write(() => {
          const card = findCard(state, cardId)
          // The kind decides the check, and storing comes after it, so a picture never lands as a
          // greeting.
          if (kind === 'greeting') checkSound(dataUrl)
          else checkPicture(dataUrl)
          storeMedia(context, card, kind, dataUrl)
          return adminCardView(state, card)
        }),

      roleplayMediaContent: async (cardId, kind) => {
        await begin('admin.roleplayMediaContent')
        return roleplayMediaFile(state, cardId, kind)
      },

      generateRoleplayGreetingAudio: async (cardId, voice) => {
        await begin('admin.generateRoleplayGreetingAudio')
        // The card is looked up only after begin has finished, so it is the card as it stands when
        // the sound is stored.
        return write(() => {
          const card = findCard(state, cardId)
          storeMedia(context, card, 'greeting', DEMO_VOICE_CLIP)
          // A missing or empty voice leaves the card's voice as it was.
          if (voice) card.voiceId = voice
          return adminCardView(state, card)
        })
      },

      // Without an argument only open requests are listed; settled ones stay stored and can be
      // asked for by status.
      roleplayPublishRequests: (wanted = 'pending') =>
        read(() => roleplay.publishRequests.filter(({ status }) => status === wanted), { emptyValue: [] }),

      approveRoleplayPublishRequest: (requestId, note) =>
        write(() => {
          const decision = { status: 'approved', note: note ?? null, tooLate: ALREADY_SETTLED } as const
          const { request, card } = settleRequest(context, findRequest(requestId), decision)
          // The card may be absent, and the request is then settled all the same.
          if (card) card.status = 'published'
          return request
        }),

      rejectRoleplayPublishRequest: (requestId, reason) =>
        write(() => {
          const note = reason?.trim()
          // Refuses a missing reason and one of blanks alike, before the request is even looked
          // up.
          if (!note) throw refusal(400, 'ROLEPLAY_REJECT_NEEDS_NOTE', '驳回必须附理由')
          const decision = { status: 'rejected', note, tooLate: ALREADY_SETTLED } as const
          // Takes only the request from the result and, unlike approval, sets no card status here.
          return settleRequest(context, findRequest(requestId), decision).request
        }),

      // Finding the card first makes an unknown id fail instead of giving an empty list. The
      // entries go out in a new array, so reordering the answer cannot reorder the stored lore.
      roleplayLore: cardId => read(() => [...loreOf(state, findCard(state, cardId).id)]),

      createRoleplayLore: (cardId, body) => write(() => addLore(context, findCard(state, cardId).id, body)),

      updateRoleplayLore: (cardId, loreId, body) => write(() => changeLore(context, cardId, loreId, body)),

      deleteRoleplayLore: (cardId, loreId) => write(() => removeLore(state, cardId, loreId)),

      // All cards are changed within one write, and the outcomes keep the order of the ids.
      batchRoleplayCards: (ids, action) => write(() => ids.map(id => changeOne(id, action))),

      roleplayFrozenConversations: () => read(() => roleplay.frozen),

      unfreezeRoleplayConversation: conversationId =>
        write(() => {
          // An id that is not frozen changes nothing and raises no error.
          roleplay.frozen = roleplay.frozen.filter(frozen => frozen.conversationId !== conversationId)
        }),
    },
  } satisfies ApiPart
}
