import type {
  AdminRoleCard,
  CardReview,
  FrozenConversation,
  LoreEntry,
  OwnerRoleCard,
  PublishRequest,
  PublishRequestStatus,
  RoleCard,
} from '../../core/api/types'
import { many, pick, textAt, timeAt } from './many'
import { pictureUrl } from './picture'
import { personRef } from './userRefs'

/** Without pictures, without words, with many tags, for few models, and those that tell fortunes. */
export const roleCard = (vary: Partial<RoleCard> = {}, index = 0): RoleCard => ({
  id: `card-${index}`,
  type: 'character',
  name: textAt(index),
  intro: index % 4 === 3 ? null : textAt(index + 1),
  tags: pick([['古风', '治愈'], [], Array.from({ length: 8 }, (_, tag) => textAt(tag))], index),
  voiceId: index % 3 === 1 ? 'anna' : null,
  wordCount: null,
  official: index % 2 === 0,
  avatarUrl: index % 3 === 2 ? null : pictureUrl(1, 1),
  portraitUrl: index % 3 === 2 ? null : pictureUrl(3, 4),
  greetingAudioUrl: null,
  createdAt: timeAt(index),
  divinationKind: index % 10 === 9 ? 'tarot' : null,
  playerCount: pick([128, 0, 9_876_543], index),
  favoriteCount: pick([12, 0, 123_456], index),
  favorited: index % 5 === 4,
  ...(index % 7 === 6 && { allowedModels: ['glm-5.2'] }),
  ...vary,
})

const blocked: CardReview = {
  action: 'block',
  fields: [
    {
      field: 'scriptText',
      action: 'block',
      findings: [{ action: 'block', category: '毒品', term: '违规', spans: [{ start: 3, end: 5 }] }],
    },
  ],
}

/** Own cards: published, hidden, refused by the machine, waiting for a reviewer and sent back by one. */
export const ownRoleCard = (vary: Partial<OwnerRoleCard> = {}, index = 0): OwnerRoleCard => ({
  ...roleCard({ official: false }, index),
  descriptionPreview: textAt(index),
  firstMes: textAt(index),
  scenario: index % 2 === 0 ? textAt(1) : null,
  description: textAt(1),
  mesExample: null,
  scriptText: null,
  status: index % 2 === 0 ? 'published' : 'hidden',
  review: pick([{ action: 'pass', fields: [] }, blocked, null], index),
  publishRequest:
    index % 2 === 0
      ? null
      : {
          id: `publish-${index}`,
          status: pick(['pending', 'rejected', 'withdrawn'], (index - 1) / 2),
          note: index % 4 === 3 ? textAt(1) : null,
          createdAt: timeAt(index),
          handledAt: index % 4 === 3 ? timeAt(index) : null,
        },
  updatedAt: timeAt(index),
  ...vary,
})

export const adminRoleCard = (vary: Partial<AdminRoleCard> = {}, index = 0): AdminRoleCard => ({
  ...ownRoleCard({ official: index % 2 === 0 }, index),
  sortOrder: index,
  owner: index % 2 === 0 ? null : personRef(index),
  avatarMime: index % 3 === 2 ? null : 'image/svg+xml',
  portraitMime: index % 3 === 2 ? null : 'image/svg+xml',
  greetingAudioMime: null,
  ...vary,
})

/** Every mode; switched-off entries and one with more words than fit. */
export const loreEntry = (vary: Partial<LoreEntry> = {}, index = 0): LoreEntry => ({
  id: `lore-${index}`,
  characterId: 'card-0',
  name: textAt(index),
  content: textAt(index + 1),
  mode: pick(['constant', 'keyword', 'presence'], index),
  keywords: index % 3 === 1 ? Array.from({ length: 12 }, (_, word) => textAt(word)) : [],
  enabled: index % 4 !== 3,
  sortOrder: index,
  createdAt: timeAt(index),
  updatedAt: timeAt(index),
  ...vary,
})
export const loreEntries = many(loreEntry)

/** Waiting ones first of all; some were flagged, and one has lost its script. */
export function publishRequest(vary: Partial<PublishRequest> = {}, index = 0): PublishRequest {
  const status: PublishRequestStatus = pick(
    ['pending', 'pending', 'approved', 'rejected', 'withdrawn'],
    index,
  )
  const isGone = index % 7 === 6
  return {
    id: `publish-${index}`,
    userId: `user-${index}`,
    status,
    note: status === 'rejected' ? textAt(1) : null,
    createdAt: timeAt(index),
    handledAt: status === 'pending' ? null : timeAt(index),
    review: index % 2 === 1 ? { ...blocked, action: 'flag' } : null,
    user: personRef(index),
    content: isGone
      ? null
      : { id: `card-${index}`, name: textAt(index), type: 'script', wordCount: 12_000, status: 'hidden' },
    coverUrl: index % 3 === 2 ? null : pictureUrl(3, 4),
    scriptText: isGone ? null : `${textAt(1)}\n`.repeat(60),
    firstMes: textAt(index),
    intro: textAt(index),
    tags: [],
    scenario: null,
    lore: loreEntries(index % 4),
    ...vary,
  }
}
export const publishRequests = many(publishRequest)

export function frozenConversation(vary: Partial<FrozenConversation> = {}, index = 0): FrozenConversation {
  const { id, email, displayName } = personRef(index)
  return {
    conversationId: `conversation-${index}`,
    title: textAt(index),
    characterName: index % 3 === 2 ? null : textAt(index + 1),
    strikes: 3 + index,
    frozenAt: timeAt(index),
    userId: id,
    userEmail: email,
    userDisplayName: displayName,
    ...vary,
  }
}
export const frozenConversations = many(frozenConversation)
