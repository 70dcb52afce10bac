import type { LoreEntry, LoreInput } from '../../../core/api/types'
import type { DemoContext } from '../../engine/context'
import { copyRecords } from '../../engine/copies'
import { notFoundError } from '../../engine/errors'
import { randomUuid } from '../../engine/ids'
import { assertContentAllowed } from '../../shared/checks'
import { patched } from '../../shared/patches'
import type { DemoState } from '../../state/types'

/** The world book of a card, in the order in which it was written. */
export const loreOf = ({ roleplay }: DemoState, cardId: string): readonly LoreEntry[] =>
  roleplay.lore.get(cardId) ?? []

const checkLoreTexts = ({ name, content, keywords }: LoreInput) =>
  assertContentAllowed([name, content, keywords?.join(' ')])

export function addLore({ state, nowText }: DemoContext, cardId: string, input: LoreInput): LoreEntry {
  checkLoreTexts(input)
  const { name, content, mode = 'keyword', keywords = [], enabled = true, sortOrder = 0 } = input
  const entry: LoreEntry = {
    id: randomUuid(),
    characterId: cardId,
    name,
    content,
    mode,
    keywords: [...keywords],
    enabled,
    sortOrder,
    createdAt: nowText(),
    updatedAt: nowText(),
  }
  state.roleplay.lore.set(cardId, [...loreOf(state, cardId), entry])
  return entry
}

export function changeLore(
  { state, nowText }: DemoContext,
  cardId: string,
  loreId: string,
  input: LoreInput,
): LoreEntry {
  const entries = loreOf(state, cardId)
  const entry = entries.find(({ id }) => id === loreId)
  if (!entry) throw notFoundError('世界书条目')
  checkLoreTexts(input)
  const changed = { ...patched(entry, copyRecords(input)), updatedAt: nowText() }
  state.roleplay.lore.set(
    cardId,
    entries.map(other => (other === entry ? changed : other)),
  )
  return changed
}

export function removeLore(state: DemoState, cardId: string, loreId: string): void {
  state.roleplay.lore.set(
    cardId,
    loreOf(state, cardId).filter(({ id }) => id !== loreId),
  )
}
