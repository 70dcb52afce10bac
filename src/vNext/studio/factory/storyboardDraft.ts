import { VIDEO_RATIOS } from '../../core/api/types'
import { isRecord } from '../../core/isRecord'
import { tabStorage, unfinishedStorage } from '../../core/storage/safe'
import type { RatioChoice } from '../videos/rules/videoFrame'

// What the factory keeps. The requests of the shots are the reason for its strictness: a request that went out without
// an answer may be paid for, and must go out again exactly as it was. The role picture is too large for a phone, where
// all else outlives the app: the tab alone has it.

export const MAX_SHOT_INDEX = 999

export const SHOT_STATES = ['pending', 'submitting', 'accepted', 'blocked', 'skipped', 'failed'] as const

/**
 * - `submitting`: the request is kept, and is on its way or has had no clear answer.
 * - `blocked`: refused for what it says.
 * - `skipped`: the run stopped before it.
 */
export type ShotState = (typeof SHOT_STATES)[number]

/** A request as it is sent, every time in the same words. */
export interface ShotRequest {
  /** Its idempotency key. */
  readonly key: string
  /** The text of its body. */
  readonly payload: string
}

export interface DraftShot {
  readonly uid?: string | undefined
  /** Its place in the series, for good. */
  readonly shotIndex?: number | undefined
  readonly request?: ShotRequest | undefined
  readonly prompt: string
  /** What may be said over it. */
  readonly line: string
  readonly state: ShotState
  readonly taskId?: string | undefined
  readonly error?: string | undefined
}

/** What all shots of a series share. */
export interface DraftSettings {
  readonly modelId: string
  readonly seconds: number
  readonly ratio: RatioChoice
  readonly generateAudio: boolean
  /** The user shoots without the role picture, though there is one. */
  readonly skipRoleRef: boolean
  readonly roleDataUrl: string | null
}

export interface StoryboardDraft {
  readonly story: string
  /** Null until there is a storyboard. */
  readonly seriesId: string | null
  readonly title: string
  readonly characterCard: string | null
  readonly hadRoleImage: boolean
  readonly settings?: DraftSettings | undefined
  readonly shots: readonly DraftShot[]
}

export const factoryDraftKey = (userId: string) => `qc.vnext.factory.draft.${userId}`
const rolePictureKey = (draftKey: string) => `${draftKey}.role`

let shotsNamed = 0

export function newShotUid(): string {
  shotsNamed += 1
  return `shot-${Date.now().toString(36)}-${shotsNamed}-${Math.random().toString(36).slice(2)}`
}

/** Whether there is anything to come back to. */
export function shouldKeepFactoryDraft({
  story,
  seriesId,
  shotCount,
  acceptedCount,
}: {
  readonly story: string
  readonly seriesId: string | null
  readonly shotCount: number
  readonly acceptedCount: number
}): boolean {
  if (shotCount > 0) return acceptedCount < shotCount
  return story.trim() !== '' || seriesId !== null
}

export function serializeStoryboardDraft(draft: StoryboardDraft): string {
  const { story, seriesId, title, characterCard, hadRoleImage, settings, shots } = draft
  return JSON.stringify({
    story,
    seriesId,
    title,
    characterCard,
    hadRoleImage,
    settings: settings && {
      modelId: settings.modelId,
      seconds: settings.seconds,
      ratio: settings.ratio,
      generateAudio: settings.generateAudio,
      skipRoleRef: settings.skipRoleRef,
      roleDataUrl: settings.roleDataUrl,
    },
    shots: shots.map(({ uid, shotIndex, request, prompt, line, state, taskId, error }) => ({
      uid,
      shotIndex,
      request: request && { key: request.key, payload: request.payload },
      prompt,
      line,
      state: isShotState(state) ? state : 'pending',
      taskId,
      error,
    })),
  })
}

/** False when it could not be kept. The role picture may be missing from what is. */
export function writeStoryboardDraft(key: string, draft: StoryboardDraft | null): boolean {
  const picture = draft?.settings?.roleDataUrl
  const isPictureKept = picture && tabStorage.set(rolePictureKey(key), picture)
  if (!isPictureKept) tabStorage.remove(rolePictureKey(key))
  if (!draft) return unfinishedStorage.remove(key)
  const settings = draft.settings && { ...draft.settings, roleDataUrl: null }
  return unfinishedStorage.set(key, serializeStoryboardDraft({ ...draft, settings }))
}

export function readStoryboardDraft(key: string): StoryboardDraft | null {
  const draft = parseStoryboardDraft(unfinishedStorage.get(key))
  const roleDataUrl = tabStorage.get(rolePictureKey(key))
  return draft?.settings && roleDataUrl ? { ...draft, settings: { ...draft.settings, roleDataUrl } } : draft
}

/** Null for anything but a whole and sound draft; only the settings may be missing. */
export function parseStoryboardDraft(text: string | null): StoryboardDraft | null {
  const draft = recordOf(parseJson(text))
  if (!draft) return null
  const { story, seriesId, title, characterCard, hadRoleImage, settings, shots: listed } = draft
  const isSound =
    typeof story === 'string' &&
    isTextOrNull(seriesId) &&
    typeof title === 'string' &&
    isTextOrNull(characterCard) &&
    typeof hadRoleImage === 'boolean' &&
    Array.isArray(listed)
  if (!isSound) return null
  const shots = listed.map((shot: unknown) => readShot(shot, seriesId))
  if (!shots.every(shot => shot !== null)) return null
  return {
    story,
    seriesId,
    title,
    characterCard,
    hadRoleImage,
    ...(isValidDraftSettings(settings) && { settings }),
    shots,
  }
}

function readShot(value: unknown, seriesId: string | null): DraftShot | null {
  const shot = recordOf(value)
  if (!shot) return null
  const { uid, shotIndex, request, prompt, line, state, taskId, error } = shot
  const isSound =
    typeof prompt === 'string' &&
    typeof line === 'string' &&
    isShotState(state) &&
    isTextOrAbsent(taskId) &&
    isTextOrAbsent(error) &&
    (request === undefined || isValidShotRequest(request, seriesId)) &&
    (state !== 'submitting' || request !== undefined) &&
    (state !== 'accepted' || taskId !== undefined)
  if (!isSound) return null
  return {
    ...(typeof uid === 'string' && { uid }),
    ...(isShotIndex(shotIndex) && { shotIndex }),
    ...(request !== undefined && { request: { key: request.key, payload: request.payload } }),
    prompt,
    line,
    state,
    ...(taskId !== undefined && { taskId }),
    ...(error !== undefined && { error }),
  }
}

export function isValidDraftSettings(value: unknown): value is DraftSettings {
  const settings = recordOf(value)
  if (!settings) return false
  const { modelId, seconds, ratio, generateAudio, skipRoleRef, roleDataUrl } = settings
  return (
    typeof modelId === 'string' &&
    Number.isFinite(seconds) &&
    (ratio === null || VIDEO_RATIOS.some(known => known === ratio)) &&
    typeof generateAudio === 'boolean' &&
    typeof skipRoleRef === 'boolean' &&
    (roleDataUrl === null || (typeof roleDataUrl === 'string' && roleDataUrl.startsWith('data:image/')))
  )
}

/** Whether this could be sent again as a shot of this series. */
export function isValidShotRequest(value: unknown, seriesId: string | null): value is ShotRequest {
  const request = recordOf(value)
  if (typeof request?.key !== 'string' || request.key === '' || typeof request.payload !== 'string')
    return false
  const body = recordOf(parseJson(request.payload))
  if (!body || seriesId === null) return false
  return (
    typeof body.model === 'string' &&
    body.model !== '' &&
    typeof body.prompt === 'string' &&
    typeof body.seconds === 'number' &&
    Number.isFinite(body.seconds) &&
    body.seconds > 0 &&
    typeof body.generateAudio === 'boolean' &&
    body.seriesId === seriesId &&
    (body.shotIndex === undefined || body.shotIndex === null || isShotIndex(body.shotIndex))
  )
}

/** Notes in the draft that a shot was accepted when nobody was there any more to be told. */
export function recordLateShotAcceptance(
  key: string,
  seriesId: string,
  uid: string,
  requestKey: string,
  taskId: string,
): void {
  const draft = readStoryboardDraft(key)
  if (draft?.seriesId !== seriesId) return
  const isMeant = (shot: DraftShot) => shot.uid === uid && shot.request?.key === requestKey
  if (!draft.shots.some(isMeant)) return
  const shots = draft.shots.map(shot => (isMeant(shot) ? acceptedShot(shot, taskId) : shot))
  writeStoryboardDraft(key, { ...draft, shots })
}

export const acceptedShot = <Shot extends DraftShot>(shot: Shot, taskId: string): Shot => ({
  ...shot,
  state: 'accepted',
  taskId,
  request: undefined,
  error: undefined,
})

function parseJson(text: string | null): unknown {
  try {
    return JSON.parse(text ?? '')
  } catch {
    // Unreadable is as good as absent.
    return null
  }
}

const recordOf = (value: unknown) => (isRecord(value) ? value : null)

const isTextOrNull = (value: unknown): value is string | null => value === null || typeof value === 'string'

const isTextOrAbsent = (value: unknown): value is string | undefined =>
  value === undefined || typeof value === 'string'

const isShotState = (value: unknown): value is ShotState => SHOT_STATES.some(state => state === value)

const isShotIndex = (value: unknown): value is number =>
  typeof value === 'number' && Number.isInteger(value) && value >= 0 && value <= MAX_SHOT_INDEX
