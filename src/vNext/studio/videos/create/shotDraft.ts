import { VIDEO_RATIOS, type VideoRatio } from '../../../core/api/types'
import { acceptsLocalData } from '../../../core/storage/caches'
import { unfinishedStorage } from '../../../core/storage/safe'
import { readRecord } from '../../../shell/kit/data/submissionKey'
import type { SeriesSlot } from '../tasks/seriesShots'
import { EMPTY_WISH, type ReferencePicture, type ShotWish } from './shotForm'

// What the end of a page must not cost: the form, the picture that was uploaded for it, and the key of a request that
// may already be paid for. The picture has an entry of its own, for it is large and seldom changes.

const shotDraftKey = (userId: string) => `qc.vnext.videos.draft.${userId}`
const referenceKey = (userId: string) => `${shotDraftKey(userId)}.reference`
export const shotSubmissionKey = (userId: string) => `${shotDraftKey(userId)}.submission`

interface ShotDraft extends ShotWish {
  readonly slot: SeriesSlot | null
}

export function readShotDraft(userId: string): ShotDraft {
  const { modelId, prompt, seconds, ratio, generateAudio, fromImage, slot } = readRecord(shotDraftKey(userId))
  return {
    slot: isSlot(slot) ? slot : null,
    modelId: typeof modelId === 'string' ? modelId : EMPTY_WISH.modelId,
    prompt: typeof prompt === 'string' ? prompt : EMPTY_WISH.prompt,
    seconds: typeof seconds === 'number' ? seconds : EMPTY_WISH.seconds,
    ratio: isRatio(ratio) ? ratio : EMPTY_WISH.ratio,
    generateAudio: generateAudio !== false,
    fromImage: fromImage === true,
  }
}

export function writeShotDraft(userId: string, draft: ShotDraft): void {
  // An answer may come after its user has signed out.
  if (!acceptsLocalData(userId)) return
  const { modelId, prompt, seconds, ratio, generateAudio, fromImage, slot } = draft
  unfinishedStorage.setJson(shotDraftKey(userId), {
    modelId,
    prompt,
    seconds,
    ratio,
    generateAudio,
    fromImage,
    slot,
  })
}

export function readReferenceDraft(userId: string): ReferencePicture | null {
  const { id, preview } = readRecord(referenceKey(userId))
  return typeof id === 'string' && typeof preview === 'string' ? { id, preview } : null
}

export function writeReferenceDraft(userId: string, reference: ReferencePicture | null): void {
  if (!acceptsLocalData(userId)) return
  const isKept = reference !== null && unfinishedStorage.setJson(referenceKey(userId), reference)
  if (!isKept) unfinishedStorage.remove(referenceKey(userId))
}

const isRatio = (value: unknown): value is VideoRatio => VIDEO_RATIOS.some(ratio => ratio === value)

function isSlot(value: unknown): value is SeriesSlot {
  if (typeof value !== 'object' || value === null) return false
  const { seriesId, shotIndex } = value as Partial<Record<keyof SeriesSlot, unknown>>
  return typeof seriesId === 'string' && Number.isInteger(shotIndex)
}
