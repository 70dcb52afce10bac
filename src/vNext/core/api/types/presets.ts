import type { Wallet } from './billing'

export const SUGGESTION_CATEGORIES = ['chat', 'write', 'image', 'video'] as const
export type SuggestionCategory = (typeof SUGGESTION_CATEGORIES)[number]

/** A chip that starts something: its prompt goes into the composer or a studio. */
export interface SuggestionChip {
  id: string
  text: string
  category: SuggestionCategory
  prompt: string
}

/** A scene starts a conversation; a command is a saved text put into the composer. */
export const PRESET_KINDS = ['scene', 'command'] as const
export type PresetKind = (typeof PRESET_KINDS)[number]

export interface Preset {
  id: string
  kind: PresetKind
  name: string
  intro: string | null
  body: string
  defaultModel: string | null
  /** Made by the operators; users cannot change it. */
  official: boolean
  sortOrder: number
  createdAt: string
  updatedAt: string
}

export interface PresetList {
  items: Preset[]
  /** How many presets of their own a user may keep. */
  userMax: number
}

export interface Memory {
  id: string
  content: string
  source: 'manual' | 'auto'
  sourceConversationId: string | null
  createdAt: string
  updatedAt: string
}

export interface MemorySettings {
  enabled: boolean
  /** Memories are also taken from chats. */
  auto: boolean
}

export interface MemoryList extends MemorySettings {
  items: Memory[]
  max: number
  contentMax: number
}

export interface MemoryExtraction {
  added: Memory[]
  updated: Memory[]
  reason: 'not_due' | null
}

export interface CheckinDay {
  day: string
  checked: boolean
  amountMicrounits: number | null
}

export interface CheckinStatus {
  enabled: boolean
  /** The business day, in UTC+8. */
  today: string
  checkedToday: boolean
  /** The place of today's check-in in the streak, 1 to 7, made or still due. */
  streak: number
  nextAmountMicrounits: number
  /** The seventh day pays the daily amount times this. */
  day7Multiplier: number
  /** The seven days ending today, oldest first. */
  week: CheckinDay[]
}

export interface CheckinClaim extends CheckinStatus {
  granted: boolean
  alreadyChecked: boolean
  reason: 'disabled' | null
  amountMicrounits?: number
  wallet?: Wallet
}
