import type { LoreEntry, LoreInput, LoreMode } from '../../core/api/types'
import { translate } from '../../core/i18n/translate'
import type { SharedFields } from '../../shell/kit/data/mergeChanges'
import { LORE_MODE_TEXTS } from './loreModes'
import { joinWords, splitWords, wordsField } from './words'

/** An entry of a world book as it is written. */
export interface LoreForm {
  readonly name: string
  readonly mode: LoreMode
  readonly keywords: string
  readonly content: string
  readonly enabled: boolean
}

export const LORE_FIELDS: SharedFields<LoreForm> = {
  name: { label: '条目名' },
  mode: { label: '进场方式', show: mode => translate(LORE_MODE_TEXTS[mode]?.choice ?? mode) },
  keywords: wordsField(LORE_MODE_TEXTS.keyword.words.label),
  content: { label: '条目内容' },
  // Only two values: whoever has changed it wants the same.
  enabled: { label: '启用（停用的条目不进对话）' },
}

export const loreForm = (entry: LoreEntry | null): LoreForm => ({
  name: entry?.name ?? '',
  mode: entry?.mode ?? 'keyword',
  keywords: joinWords(entry?.keywords ?? []),
  content: entry?.content ?? '',
  enabled: entry?.enabled ?? true,
})

export const loreInput = ({ name, mode, keywords, content, enabled }: LoreForm): LoreInput => ({
  name: name.trim(),
  content: content.trim(),
  mode,
  // Those of an entry that has become a constant one stay with it.
  keywords: splitWords(keywords),
  enabled,
})

/** How it comes up is nothing to lose as long as there is nothing to come up. */
export const hasLoreWords = ({ name, keywords, content }: LoreForm): boolean =>
  [name, keywords, content].some(text => text.trim() !== '')

export const isLoreComplete = ({ name, mode, keywords, content }: LoreForm): boolean =>
  name.trim() !== '' && content.trim() !== '' && (mode === 'constant' || splitWords(keywords).length > 0)
