import type { AdminPreset, Suggestion } from '../../core/api/types'
import { many, pick, textAt, timeAt } from './many'

/** Official and own, shown and hidden ones; some want a model that is gone. */
export const preset = (vary: Partial<AdminPreset> = {}, index = 0): AdminPreset => ({
  id: `preset-${index}`,
  kind: 'scene',
  name: textAt(index),
  intro: index % 3 === 2 ? null : textAt(index + 1),
  body: index % 5 === 4 ? '你是一位向导。'.repeat(280) : textAt(1),
  defaultModel: pick([null, 'gpt-5.6-turbo', 'model-that-is-gone'], index),
  official: index % 4 !== 3,
  sortOrder: index,
  createdAt: timeAt(index),
  updatedAt: timeAt(index),
  status: index % 4 === 1 ? 'hidden' : 'published',
  ownerUserId: index % 4 === 3 ? 'user-0' : null,
  ...vary,
})
export const presets = many(preset)

/** Running, planned, over and withdrawn; by hand and by the machine. */
export const suggestion = (vary: Partial<Suggestion> = {}, index = 0): Suggestion => ({
  id: `suggestion-${index}`,
  text: textAt(index),
  prompt: index % 3 === 2 ? null : textAt(index + 1),
  category: pick(['chat', 'write', 'image', 'video'], index),
  source: index % 2 === 0 ? 'manual' : 'auto',
  status: index % 5 === 4 ? 'retired' : 'active',
  startsAt: index % 4 === 1 ? '2099-01-01T00:00:00+08:00' : null,
  endsAt: index % 4 === 2 ? '2026-01-01T00:00:00+08:00' : null,
  createdByUserId: index % 2 === 0 ? 'admin-1' : null,
  createdAt: timeAt(index),
  updatedAt: timeAt(index),
  ...vary,
})
