import type { AdminRoleCard, AdminRoleCardInput, RoleCardType } from '../../../../core/api/types'
import { type CharacterForm, characterForm, characterInput } from '../../../../roleplay/cardWriting'

export interface CardForm extends CharacterForm {
  readonly scriptText: string
  readonly sortOrder: string
}

export const cardForm = (card: AdminRoleCard | null): CardForm => ({
  ...characterForm(card),
  scriptText: card?.scriptText ?? '',
  sortOrder: String(card?.sortOrder ?? 0),
})

/** All texts are sent, also those that a script has and does not show. */
export const cardInput = (type: RoleCardType, form: CardForm): AdminRoleCardInput => ({
  type,
  ...characterInput(form),
  ...(type === 'script' && { scriptText: form.scriptText.trim() || null }),
  sortOrder: Number(form.sortOrder) || 0,
})

interface CardTextField {
  readonly name: 'name' | 'intro' | 'description' | 'scenario' | 'firstMes' | 'mesExample' | 'scriptText'
  /** A text key. */
  readonly label: string
  /** Behind the label; a text key. */
  readonly note?: string
  readonly max: number
  /** Several make a field that grows with its text. */
  readonly rows?: number
  /** Without it, both have the field. */
  readonly only?: RoleCardType
}

export const CARD_TEXT_FIELDS: readonly CardTextField[] = [
  { name: 'name', label: '名字', max: 24 },
  { name: 'intro', label: '一句话简介', max: 60 },
  { name: 'description', label: '人设正文', max: 6000, rows: 6, only: 'character' },
  { name: 'scenario', label: '场景设定', max: 2000, rows: 2, only: 'character' },
  { name: 'firstMes', label: '开场白', max: 2000, rows: 3 },
  { name: 'mesExample', label: '示例对话', max: 4000, rows: 3, only: 'character' },
  { name: 'scriptText', label: '剧本正文', note: '≤5 万字', max: 50_000, rows: 10, only: 'script' },
]

export const CARD_VOICES = ['alex', 'anna', 'benjamin'] as const
