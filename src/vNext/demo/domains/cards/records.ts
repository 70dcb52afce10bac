import type { AdminRoleCardInput, PersonRef, RoleCardPatch } from '../../../core/api/types'
import { demoUser } from '../../../core/demo/session'
import type { DemoContext } from '../../engine/context'
import { notFoundError, refusal } from '../../engine/errors'
import { randomUuid } from '../../engine/ids'
import { assertContentAllowed } from '../../shared/checks'
import type { DemoState, StoredCard } from '../../state/types'

/** What the characters call the player, and what reviewers see as a card's owner. */
export const PLAYER_NAME = '演示用户'

export const playerRef = (id: string): PersonRef => ({ id, email: demoUser.email, displayName: PLAYER_NAME })

export function assertRoleplayAttested({ roleplay }: DemoState): void {
  if (roleplay.attestedAt === null) {
    throw refusal(403, 'ROLEPLAY_ATTEST_REQUIRED', '进入前请先完成成年确认')
  }
}

export function findCard(
  { roleplay }: DemoState,
  cardId: string,
  isOpen: (card: StoredCard) => boolean = () => true,
  what = '内容',
): StoredCard {
  const card = roleplay.cards.find(({ id }) => id === cardId)
  if (!card || !isOpen(card)) throw notFoundError(what)
  return card
}

/** Which cards a user may look at and play. */
export const isVisibleTo = (userId: string) => (card: StoredCard) =>
  card.userId === userId || card.status === 'published'

export function removeCard({ roleplay }: DemoState, card: StoredCard): void {
  roleplay.cards = roleplay.cards.filter(other => other !== card)
}

export function checkCardTexts(texts: RoleCardPatch): void {
  const { name, intro, description, scenario, firstMes, mesExample, scriptText } = texts
  assertContentAllowed([name, intro, description, scenario, firstMes, mesExample, scriptText])
}

const trimmed = (text: string | null | undefined) => text?.trim() ?? ''
const letterCount = (text: string | null) => Array.from(text ?? '').length

interface Origin {
  /** Null for official cards. */
  userId: string | null
  /** Stands in for an opening left blank. */
  opening: string
}

/** Puts a new card in front of the others. Nobody but its makers sees it yet. */
export function addCard(
  { state: { roleplay }, nowText }: DemoContext,
  input: AdminRoleCardInput,
  { userId, opening }: Origin,
): StoredCard {
  const { type = 'character', tags = [], voiceId = null, sortOrder = 0 } = input
  const scriptText = (type === 'script' && trimmed(input.scriptText)) || null
  const card: StoredCard = {
    id: randomUuid(),
    type,
    userId,
    name: trimmed(input.name) || '未命名',
    intro: trimmed(input.intro) || null,
    description: trimmed(input.description),
    scenario: trimmed(input.scenario) || null,
    firstMes: trimmed(input.firstMes) || opening,
    mesExample: trimmed(input.mesExample) || null,
    scriptText,
    wordCount: letterCount(scriptText),
    tags: [...tags],
    voiceId,
    status: 'hidden',
    sortOrder,
    review: null,
    publishRequest: null,
    createdAt: nowText(),
    updatedAt: nowText(),
  }
  roleplay.cards = [card, ...roleplay.cards]
  return card
}

const REQUIRED_TEXTS = ['name', 'description', 'firstMes'] as const
const OPTIONAL_TEXTS = ['intro', 'scenario', 'mesExample', 'scriptText'] as const

/** Writes the fields that the patch has; null counts, an absent field changes nothing. */
export function changeCard({ nowText }: DemoContext, card: StoredCard, patch: RoleCardPatch): void {
  for (const field of REQUIRED_TEXTS) {
    if (patch[field] !== undefined) card[field] = trimmed(patch[field])
  }
  for (const field of OPTIONAL_TEXTS) {
    if (patch[field] !== undefined) card[field] = trimmed(patch[field]) || null
  }
  card.wordCount = letterCount(card.scriptText)
  if (patch.voiceId !== undefined) card.voiceId = patch.voiceId
  if (patch.tags !== undefined) card.tags = [...patch.tags]
  card.updatedAt = nowText()
}
