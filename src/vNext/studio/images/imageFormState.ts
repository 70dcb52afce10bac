import { takePromptHandoff } from '../../core/flags/handoffs'
import { EMPTY_SLOT_JOBS, type SlotJobs } from '../shared/slotJobs'
import {
  clearImageDraft,
  hasImageDraft,
  readImageStudioDraft,
  writeImageDraftImages,
  writeImageDraftText,
} from './imageDraft'
import { type ImageCount, type ImageSize, isImageCount, isImageSize, type Measures } from './imageSizes'

export type ReferenceSlot = 'self' | 'target'

/** The painted region: alone, and laid over the base for the model to see. */
export interface EditMask {
  readonly overlay: string
  readonly composite: string
}

export interface ImageEdit {
  /** Null while the picture is being prepared. */
  readonly base: string | null
  /** Null until measured. */
  readonly measures: Measures | null
  readonly mask: EditMask | null
}

export interface ImageFormState {
  /** Empty until the models are known. */
  readonly modelId: string
  readonly prompt: string
  readonly size: ImageSize
  readonly count: ImageCount
  readonly references: Readonly<Record<ReferenceSlot, string | null>>
  /** The pictures being compressed. */
  readonly slotJobs: SlotJobs
  /** Null outside edit mode. */
  readonly edit: ImageEdit | null
}

export const NO_REFERENCES = { self: null, target: null }
const EMPTY_FORM: ImageFormState = {
  modelId: '',
  prompt: '',
  size: '1024x1024',
  count: 1,
  references: NO_REFERENCES,
  slotJobs: EMPTY_SLOT_JOBS,
  edit: null,
}

const hasPictures = ({ references, edit }: ImageFormState): boolean =>
  references.self !== null || references.target !== null || Boolean(edit?.base)

const isSameText = (a: ImageFormState, b: ImageFormState): boolean =>
  a.prompt === b.prompt && a.size === b.size && a.count === b.count && a.modelId === b.modelId

function writeDraftText(userId: string, form: ImageFormState) {
  const { prompt, size, count, modelId } = form
  const isWorthKeeping = prompt.trim() !== '' || hasPictures(form)
  writeImageDraftText(userId, isWorthKeeping ? { prompt, size, count, ...(modelId && { modelId }) } : null)
}

function writeDraftPictures(userId: string, form: ImageFormState) {
  const { references, edit } = form
  const pictures = {
    refSelf: references.self,
    refTarget: references.target,
    editBase: edit?.base ?? null,
    editOverlay: edit?.mask?.overlay ?? null,
    editComposite: edit?.mask?.composite ?? null,
  }
  writeImageDraftImages(userId, hasPictures(form) ? pictures : null)
}

/** Keeps what has changed, so that a reload of the tab loses nothing. */
export function keepFormDraft(userId: string, now: ImageFormState, before: ImageFormState): void {
  const hasNewText = !isSameText(now, before) || hasPictures(now) !== hasPictures(before)
  const hasNewPictures = now.references !== before.references || now.edit !== before.edit
  // A finished generation took the draft away, the pictures in the form included: they belong to what follows.
  const isDraftGone = hasNewText && !hasImageDraft(userId)
  if (hasNewText) writeDraftText(userId, now)
  if (hasNewPictures || isDraftGone) writeDraftPictures(userId, now)
}

/** A description that another page handed over wins over the draft. */
export function openingState(userId: string): ImageFormState {
  const handedPrompt = takePromptHandoff(userId, 'images')
  if (handedPrompt !== null) {
    const form = { ...EMPTY_FORM, prompt: handedPrompt }
    clearImageDraft(userId)
    writeDraftText(userId, form)
    return form
  }
  const { text, images } = readImageStudioDraft(userId)
  const picture = (value: unknown): string | null =>
    typeof value === 'string' && value.startsWith('data:image/') ? value : null
  const base = picture(images?.editBase)
  const overlay = picture(images?.editOverlay)
  const composite = picture(images?.editComposite)
  return {
    ...EMPTY_FORM,
    ...(text && { prompt: text.prompt }),
    ...(isImageSize(text?.size) && { size: text.size }),
    ...(isImageCount(text?.count) && { count: text.count }),
    ...(typeof text?.modelId === 'string' && { modelId: text.modelId }),
    references: { self: picture(images?.refSelf), target: picture(images?.refTarget) },
    edit: base ? { base, measures: null, mask: overlay && composite ? { overlay, composite } : null } : null,
  }
}
