import type { PersonRef } from './adminUsers'
import type { Announcement, InviteActivity, Notice } from './inbox'
import type { NamedRef } from './models'
import type { Preset, SuggestionCategory } from './presets'
import type { VideoSample } from './studio'

export interface Invite {
  id: string
  label: string | null
  /** A personal code belongs to one user. */
  kind: 'general' | 'personal'
  code: string | null
  uses: number
  maxUses: number
  expiresAt: string | null
  disabledAt: string | null
  createdAt: string
  createdBy: Pick<PersonRef, 'id' | 'displayName'> | null
  /** The price groups that accounts from this code are bound to. */
  modelGroups: NamedRef[]
}

export interface ReferralConfig extends InviteActivity {
  /** Empty for the default text. */
  shareText: string
  /** Holds the placeholders "{bonus}", "{code}" and "{link}". */
  shareTextDefault: string
  budgetMicrounits: number
  perInviterCap: number
  adminInviterCap?: number
  perIpDailyCap?: number
  spentMicrounits: number
  remainingMicrounits: number
  signupGrantCount: number
  rebateGrantCount: number
}

export type BroadcastStatus = 'published' | 'retracted'

export interface AdminAnnouncement extends Announcement {
  status: BroadcastStatus
  updatedAt: string
  /** How many users acknowledged it. */
  ackCount: number
}

export interface AdminNotice extends Notice {
  status: BroadcastStatus
  updatedAt: string
}

export interface LeaderboardRefresh {
  fetchedAt: string
  /** How many models were fetched. */
  models: number
}

export interface Suggestion {
  id: string
  text: string
  prompt: string | null
  category: SuggestionCategory
  source: 'manual' | 'auto'
  status: 'active' | 'retired'
  startsAt: string | null
  endsAt: string | null
  createdByUserId: string | null
  createdAt: string
  updatedAt: string
}

export interface SuggestionAutogenStatus {
  enabled: boolean
  lastSuccessDay: string | null
  lastAttemptAt: string | null
  autoActiveCount: number
}

export type SuggestionAutogenRun =
  | { status: 'ran'; inserted: number; filtered: number; retired: number }
  | { status: 'already_running'; inserted?: number; filtered?: number; retired?: number }

export type PresetStatus = 'published' | 'hidden'

export interface AdminPreset extends Preset {
  status: PresetStatus
  /** Null for official presets. */
  ownerUserId: string | null
  /** The same as `defaultModel`. */
  defaultModelId?: string | null
}

export interface CheckinConfig {
  enabled: boolean
  dailyMicrounits: number
  day7Multiplier: number
  /** 0 sets no limit, here and below. */
  budgetMonthlyMicrounits: number
  perIpDailyCap: number
  /** Goes back untouched with the next change. */
  revision: string
  todayCount: number
  monthSpentMicrounits: number
}

export type VideoSampleStatus = 'hidden' | 'published'

export interface AdminVideoSample extends Omit<VideoSample, 'videoUrl' | 'posterUrl' | 'refUrl'> {
  videoUrl?: string | null
  posterUrl?: string | null
  refUrl?: string | null
  status: VideoSampleStatus
  sortOrder: number
  /** Null until the medium is there. */
  videoMime: string | null
  videoBytes: number | null
  posterMime: string | null
  posterBytes: number | null
  refMime: string | null
  refBytes: number | null
  updatedAt: string
}
