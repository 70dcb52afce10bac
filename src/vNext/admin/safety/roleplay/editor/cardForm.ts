import type { AdminRoleCard, AdminRoleCardInput, RoleCardType } from '../../../../core/api/types'
import {
  CHARACTER_FIELDS,
  type CharacterForm,
  characterForm,
  characterInput,
} from '../../../../roleplay/cardWriting'
import type { SharedFields } from '../../../../shell/kit/data/mergeChanges'

export interface CardForm extends CharacterForm {
  readonly scriptText: string
  readonly sortOrder: string
}

export const cardForm = (card: AdminRoleCard | null): CardForm => ({
  ...characterForm(card),
  scriptText: card?.scriptText ?? '',
  sortOrder: String(card?.sortOrder ?? 0),
})

export const CARD_FIELDS: SharedFields<CardForm> = {
  ...CHARACTER_FIELDS,
  scriptText: { label: '剧本正文', meaning: text => text.trim() },
  sortOrder: { label: '排序号', meaning: sortOrderOf },
}

/** All texts are sent, also those that a script has and does not show. */
export const cardInput = (type: RoleCardType, form: CardForm): AdminRoleCardInput => ({
  type,
  ...characterInput(form),
  ...(type === 'script' && { scriptText: form.scriptText.trim() || null }),
  sortOrder: sortOrderOf(form.sortOrder),
})

function sortOrderOf(text: string): number {
  return Number(text) || 0
}

interface CardTextField {
  readonly name: 'name' | 'intro' | 'description' | 'scenario' | 'firstMes' | 'mesExample' | 'scriptText'
  /** Behind the label; a text key. */
  readonly note?: string
  readonly max: number
  /** Several make a field that grows with its text. */
  readonly rows?: number
  /** Without it, both have the field. */
  readonly only?: RoleCardType
}

export const CARD_TEXT_FIELDS: readonly CardTextField[] = [
  { name: 'name', max: 24 },
  { name: 'intro', max: 60 },
  { name: 'description', max: 6000, rows: 6, only: 'character' },
  { name: 'scenario', max: 2000, rows: 2, only: 'character' },
  { name: 'firstMes', max: 2000, rows: 3 },
  { name: 'mesExample', max: 4000, rows: 3, only: 'character' },
  { name: 'scriptText', note: '≤5 万字', max: 50_000, rows: 10, only: 'script' },
]

export const CARD_VOICES = ['alex', 'anna', 'benjamin'] as const
