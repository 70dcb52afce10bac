import type { ImageGenerationInput, ReferenceImage } from '../../core/api/types'
import { MASK_EDIT_PROMPT_PREFIX } from '../../core/storage/maskEdit'
import { hasAnySlotJob } from '../shared/slotJobs'
import type { MaskEdit } from '../works/maskedComposite'
import type { ImageFormState } from './imageFormState'
import type { Measures } from './imageSizes'

export const IMAGE_PROMPT_MAX_CHARS = 2000
/** A masked edit sends an instruction about the painted region along. */
const MASKED_PROMPT_MAX_CHARS = IMAGE_PROMPT_MAX_CHARS - MASK_EDIT_PROMPT_PREFIX.length
export const REFERENCE_ONLY_PROMPT = '按参考图生成'

/** One press of "生成": fixed, whatever the form says afterwards. */
export interface ImageOrder {
  readonly body: ImageGenerationInput
  /** What a masked edit is pasted back onto. */
  readonly edit: MaskEdit | null
  /** The edited picture, as a whole or in part. */
  readonly editBase: string | null
  /** The description as it stood in the field. */
  readonly typedPrompt: string
}

type OrderedForm = Pick<ImageFormState, 'modelId' | 'prompt' | 'size' | 'count' | 'references' | 'edit'>

/** In edit mode the picture to edit comes first, and the first reference slot is out of use. */
export function referenceImagesToSend(
  { edit, references }: Pick<OrderedForm, 'edit' | 'references'>,
  refSupported: boolean,
): ReferenceImage[] {
  if (!refSupported) return []
  const first: ReferenceImage | null = edit?.base
    ? { purpose: 'base', dataUrl: edit.mask?.composite ?? edit.base }
    : references.self === null
      ? null
      : { purpose: 'self', dataUrl: references.self }
  return [
    ...(first ? [first] : []),
    ...(references.target === null ? [] : [{ purpose: 'target' as const, dataUrl: references.target }]),
  ]
}

/**
 * The order of the fields counts: the backend recognises a repeated request by its exact text, and a repeat
 * is not charged again.
 */
export function createImageOrder(form: OrderedForm, refSupported: boolean): ImageOrder {
  const { edit } = form
  const text = form.prompt.trim() || REFERENCE_ONLY_PROMPT
  const images = referenceImagesToSend(form, refSupported)
  return {
    body: {
      model: form.modelId,
      prompt: edit?.mask ? MASK_EDIT_PROMPT_PREFIX + text : text,
      n: form.count,
      size: form.size,
      ...(edit?.measures && { editAspectRatio: measuresOf(edit.measures) }),
      ...(images.length > 0 && { images }),
    },
    edit: edit?.base && edit.mask ? { base: edit.base, overlay: edit.mask.overlay } : null,
    editBase: edit?.base ?? null,
    typedPrompt: form.prompt,
  }
}

/** Tells what somebody wrote and added from anything else, without keeping the pictures. */
const contentOf = (typedPrompt: string, images: readonly ReferenceImage[]): string =>
  JSON.stringify([typedPrompt.trim(), ...images.map(({ purpose, dataUrl }) => [purpose, dataUrl.length])])

export const orderedContent = ({ typedPrompt, body }: ImageOrder): string =>
  contentOf(typedPrompt, body.images ?? [])

/** Whether the form has nothing that was not ordered with this content. */
export function holdsNothingNew(form: ImageFormState, content: string): boolean {
  // A picture is on its way into the form.
  if (hasAnySlotJob(form.slotJobs) || form.edit?.base === null) return false
  const images = referenceImagesToSend(form, true)
  const held = contentOf(form.prompt, images)
  // Words outlive their pictures where the device has no room for these: the order may begin like the form.
  return images.length > 0 ? held === content : content.startsWith(held.slice(0, -1))
}

const measuresOf = ({ width, height }: Measures) => ({ width, height })

export const promptLimit = ({ edit }: Pick<OrderedForm, 'edit'>): number =>
  edit?.mask ? MASKED_PROMPT_MAX_CHARS : IMAGE_PROMPT_MAX_CHARS

/** By how much a description written before the region was painted is too long now. */
export const maskedOverflow = ({ edit, prompt }: Pick<OrderedForm, 'edit' | 'prompt'>): number =>
  edit?.mask ? Math.max(0, prompt.trim().length - MASKED_PROMPT_MAX_CHARS) : 0

interface GenerateConditions {
  readonly generating: boolean
  readonly hasModel: boolean
  readonly hasPrompt: boolean
  readonly hasRefImages: boolean
  readonly insufficient: boolean
  readonly refCompressing: boolean
}

export const canGenerateImage = (given: GenerateConditions): boolean =>
  !given.generating &&
  given.hasModel &&
  (given.hasPrompt || given.hasRefImages) &&
  !given.insufficient &&
  !given.refCompressing

/** Whether the form as it stands can be sent. */
export function isFormReady(
  form: ImageFormState,
  { refSupported, ...given }: { refSupported: boolean; generating: boolean; insufficient: boolean },
): boolean {
  const hasPrompt = form.prompt.trim() !== ''
  const { edit } = form
  return (
    canGenerateImage({
      ...given,
      hasModel: form.modelId !== '',
      hasPrompt,
      hasRefImages: referenceImagesToSend(form, refSupported).length > 0,
      refCompressing: hasAnySlotJob(form.slotJobs),
    }) &&
    (edit === null || (hasPrompt && edit.base !== null && edit.measures !== null)) &&
    maskedOverflow(form) === 0
  )
}
