import type { CharacterInput, OwnerRoleCard } from '../../core/api/types'
import { translate } from '../../core/i18n/translate'
import type { SharedFields } from '../../shell/kit/data/mergeChanges'
import { voiceLabel } from '../hall/voices'
import { joinWords, splitWords, wordsField } from './words'

export interface CharacterForm {
  readonly name: string
  readonly intro: string
  readonly description: string
  readonly scenario: string
  readonly firstMes: string
  readonly mesExample: string
  /** Empty for none. */
  readonly voiceId: string
  readonly tags: string
}

export const CHARACTER_FIELDS: SharedFields<CharacterForm> = {
  name: { label: '名字' },
  intro: { label: '一句话简介' },
  description: { label: '人设正文' },
  scenario: { label: '场景设定' },
  firstMes: { label: '开场白' },
  mesExample: { label: '示例对话' },
  voiceId: { label: '音色', show: id => translate(id ? voiceLabel(id) : '不配语音') },
  tags: wordsField('标签'),
}

export const characterForm = (card: OwnerRoleCard | null): CharacterForm => ({
  name: card?.name ?? '',
  intro: card?.intro ?? '',
  description: card?.description ?? '',
  scenario: card?.scenario ?? '',
  firstMes: card?.firstMes ?? '',
  mesExample: card?.mesExample ?? '',
  voiceId: card?.voiceId ?? '',
  tags: joinWords(card?.tags ?? []),
})

export const characterInput = (form: CharacterForm): Required<CharacterInput> => ({
  name: form.name.trim(),
  intro: form.intro.trim() || null,
  description: form.description.trim(),
  scenario: form.scenario.trim() || null,
  firstMes: form.firstMes.trim(),
  mesExample: form.mesExample.trim() || null,
  voiceId: form.voiceId || null,
  tags: splitWords(form.tags),
})

/** A voice alone is nothing to lose. */
export const hasCharacterWords = ({ voiceId: _, ...texts }: CharacterForm): boolean =>
  Object.values(texts).some(text => text.trim() !== '')

/** Without these nobody could speak to the character. */
export const isCharacterComplete = ({ name, description, firstMes }: CharacterForm): boolean =>
  [name, description, firstMes].every(text => text.trim() !== '')
