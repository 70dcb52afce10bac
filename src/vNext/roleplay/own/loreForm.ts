import type { LoreEntry, LoreInput, LoreMode } from '../../core/api/types'
import { joinWords, splitWords } from './words'

/** An entry of a world book as it is written. */
export interface LoreForm {
  readonly name: string
  readonly mode: LoreMode
  readonly keywords: string
  readonly content: string
  readonly enabled: boolean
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

export const isLoreComplete = ({ name, mode, keywords, content }: LoreForm): boolean =>
  name.trim() !== '' && content.trim() !== '' && (mode === 'constant' || splitWords(keywords).length > 0)
