import type { Model, VideoGenerationInput, VideoTask } from '../../../core/api/types'
import {
  acceptsVideoReference,
  allowedVideoRatios,
  constrainVideoRatio,
  fixedVideoAudio,
  isImageOnlyVideoModel,
  isImageToVideoRequest,
  type RatioChoice,
  VIDEO_RATIO_OPTIONS,
  type VideoRatioOption,
} from '../rules/videoFrame'
import {
  adoptVideoSeconds,
  MIN_VIDEO_SECONDS,
  type VideoSecondsRules,
  videoSecondsRules,
} from '../rules/videoSeconds'
import type { SeriesSlot } from '../tasks/seriesShots'

/** In UTF-16 units, as the text field counts them. */
export const VIDEO_PROMPT_MAX_CHARS = 2000

/** What the user chooses for a single video. */
export interface ShotWish {
  /** Empty until the models are known. */
  readonly modelId: string
  readonly prompt: string
  readonly seconds: number
  readonly ratio: RatioChoice
  readonly generateAudio: boolean
  /** Starts from a picture, where the model can. */
  readonly fromImage: boolean
}

/** The picture that a video starts from, as the backend keeps it for three hours. */
export interface ReferencePicture {
  readonly id: string
  /** Small, for a phone keeps it on the device. */
  readonly preview: string
}

export const EMPTY_WISH: ShotWish = {
  modelId: '',
  prompt: '',
  seconds: MIN_VIDEO_SECONDS,
  ratio: null,
  generateAudio: true,
  fromImage: false,
}

/** What a model leaves to choose. */
export interface ShotRules {
  readonly seconds: VideoSecondsRules
  readonly ratios: readonly VideoRatioOption[]
  readonly takesImage: boolean
  readonly imageOnly: boolean
  /** The request will carry a reference picture. */
  readonly isImageToVideo: boolean
  /** Null where the user switches the sound. */
  readonly fixedAudio: boolean | null
}

export function shotRules(capabilities: readonly string[], fromImage: boolean): ShotRules {
  const takesImage = acceptsVideoReference(capabilities)
  const imageOnly = isImageOnlyVideoModel(capabilities)
  const isImageToVideo = isImageToVideoRequest({ imageRefSupported: takesImage, fromImage, imageOnly })
  const allowed = allowedVideoRatios({ capabilities, fromImage: isImageToVideo })
  return {
    seconds: videoSecondsRules(capabilities),
    ratios: VIDEO_RATIO_OPTIONS.filter(({ value }) => allowed === null || allowed.has(value)),
    takesImage,
    imageOnly,
    isImageToVideo,
    fixedAudio: fixedVideoAudio(capabilities),
  }
}

/**
 * The wish as a model can fulfil it. What a model imposed stays when another one is chosen: its sound, and
 * that one starts from a picture.
 */
export function fitWish<Wish extends ShotWish>(wish: Wish, capabilities: readonly string[]): Wish {
  const takesImage = acceptsVideoReference(capabilities)
  const imageOnly = isImageOnlyVideoModel(capabilities)
  const fromImage = takesImage && (wish.fromImage || imageOnly)
  return {
    ...wish,
    seconds: adoptVideoSeconds(wish.seconds, videoSecondsRules(capabilities)),
    fromImage,
    ratio: constrainVideoRatio(wish.ratio, allowedVideoRatios({ capabilities, fromImage })),
    generateAudio: fixedVideoAudio(capabilities) ?? wish.generateAudio,
  }
}

export const shotCost = (
  model: Pick<Model, 'videoPricePerSecondMicrounits'> | null,
  seconds: number,
): number => (model?.videoPricePerSecondMicrounits ?? 0) * seconds

/**
 * The body of the request. Its idempotency key stands for this very text, so the order of the fields must
 * stay as it is.
 */
export const videoRequest = (
  { modelId, prompt, seconds, generateAudio, ratio, fromImage }: ShotWish,
  reference: ReferencePicture | null,
  slot: SeriesSlot | null,
): VideoGenerationInput => ({
  model: modelId,
  prompt: prompt.trim(),
  seconds,
  generateAudio,
  ratio,
  referenceImageId: (fromImage && reference?.id) || null,
  ...(slot && { seriesId: slot.seriesId, shotIndex: slot.shotIndex }),
})

/** The wish that a task was made from. */
export const wishOfTask = ({
  modelId,
  prompt,
  seconds,
  ratio,
  generateAudio,
  fromImage,
}: VideoTask): ShotWish => ({
  modelId,
  prompt,
  seconds,
  ratio,
  generateAudio,
  fromImage,
})
