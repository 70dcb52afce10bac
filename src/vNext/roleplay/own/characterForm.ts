import type { CharacterInput, OwnerRoleCard } from '../../core/api/types'
import { joinWords, splitWords } from './words'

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

/** Without these nobody could speak to the character. */
export const isCharacterComplete = ({ name, description, firstMes }: CharacterForm): boolean =>
  [name, description, firstMes].every(text => text.trim() !== '')
