import type { Model } from '../../core/api/types'
import { EMPTY_SLOT_JOBS, type SlotJobs } from '../shared/slotJobs'
import { MIN_VIDEO_SECONDS } from '../videos/rules/videoSeconds'
import type { DraftSettings, DraftShot } from './storyboardDraft'

export const DEFAULT_SERIES_SHOTS = 4
export const ROLE_IMAGE_SLOT = 'role'

export type FactoryShot = DraftShot & { readonly uid: string; readonly shotIndex: number }

/** What the studio offers. */
export interface FactoryModels {
  readonly chatModels: readonly Model[]
  readonly videoModels: readonly Model[]
  readonly defaultVideoModelId: string | null
}

export interface FactoryState extends FactoryModels, DraftSettings {
  readonly story: string
  /** How many shots the next storyboard shall have. */
  readonly shotCount: number
  /** As the user chose it, even where it is not offered any more. Empty: none chosen. */
  readonly storyModelId: string

  readonly seriesId: string | null
  readonly title: string
  readonly characterCard: string | null
  readonly shots: readonly FactoryShot[]

  /** A storyboard is being written, since this time. */
  readonly writingSince: number | null
  readonly storyError: string | null
  /** The shots are being sent. */
  readonly isShooting: boolean
  readonly progress: RunProgress | null
  readonly uploadFailure: UploadFailure | null
  readonly balanceError: string | null
  /** The role picture that is being compressed. */
  readonly roleJobs: SlotJobs
  readonly roleError: string | null
  /** The series has a role picture that did not come back with the draft. */
  readonly isRoleLost: boolean
}

/** The step that a run is at; shots count by their place in the list. */
export interface RunProgress {
  readonly step: 'upload' | 'submit'
  readonly shotNo: number
}

/** The role picture could not be uploaded for this shot. */
export interface UploadFailure {
  readonly shotNo: number
  readonly reason: string
}

export const NO_SERIES = {
  seriesId: null,
  title: '',
  characterCard: null,
  shots: [],
  isRoleLost: false,
} as const

export const EMPTY_FACTORY: FactoryState = {
  chatModels: [],
  videoModels: [],
  defaultVideoModelId: null,
  story: '',
  shotCount: DEFAULT_SERIES_SHOTS,
  storyModelId: '',
  ...NO_SERIES,
  modelId: '',
  seconds: MIN_VIDEO_SECONDS,
  ratio: null,
  generateAudio: true,
  skipRoleRef: false,
  roleDataUrl: null,
  writingSince: null,
  storyError: null,
  isShooting: false,
  progress: null,
  uploadFailure: null,
  balanceError: null,
  roleJobs: EMPTY_SLOT_JOBS,
  roleError: null,
}
