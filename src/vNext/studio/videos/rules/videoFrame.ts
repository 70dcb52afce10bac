import type { VideoRatio } from '../../../core/api/types'
import { translate } from '../../../core/i18n/translate'

// Which frames, reference pictures and sound a video model offers, by its capability tags.

/** Null leaves the ratio to the model; "adaptive" asks for the shape of the content. */
export type RatioChoice = VideoRatio | null

export const AUTO_RATIO_ONLY: ReadonlySet<RatioChoice> = new Set([null])
export const BASIC_VIDEO_RATIOS: ReadonlySet<RatioChoice> = new Set([null, '16:9', '9:16', '1:1'])

export interface VideoRatioOption {
  readonly value: RatioChoice
  readonly label: string
  readonly hint: string
}

export const VIDEO_RATIO_OPTIONS: readonly VideoRatioOption[] = [
  { value: null, label: '自动', hint: '由模型决定' },
  { value: '16:9', label: '16:9', hint: '横屏' },
  { value: '9:16', label: '9:16', hint: '竖屏' },
  { value: '1:1', label: '1:1', hint: '方形' },
  { value: '4:3', label: '4:3', hint: '横屏' },
  { value: '3:4', label: '3:4', hint: '竖屏' },
  { value: '21:9', label: '21:9', hint: '超宽' },
  { value: 'adaptive', label: '自适应', hint: '按内容自适应' },
]

/** The ratios that may be asked for, or null where all may. */
export function allowedVideoRatios({
  capabilities,
  fromImage,
}: {
  readonly capabilities: readonly string[]
  /** The request will carry a reference picture. */
  readonly fromImage: boolean
}): ReadonlySet<RatioChoice> | null {
  const followsImage = fromImage && capabilities.includes('video-ratio-image-auto')
  if (followsImage || capabilities.includes('video-ratio-fixed')) return AUTO_RATIO_ONLY
  return capabilities.includes('video-ratio-basic') ? BASIC_VIDEO_RATIOS : null
}

export const constrainVideoRatio = (
  ratio: RatioChoice,
  allowed: ReadonlySet<RatioChoice> | null,
): RatioChoice => (allowed === null || allowed.has(ratio) ? ratio : null)

/** The model works only from a reference picture. */
export const isImageOnlyVideoModel = (capabilities: readonly string[]): boolean =>
  capabilities.includes('video-image-only')

export const acceptsVideoReference = (capabilities: readonly string[]): boolean =>
  capabilities.includes('video-image-ref') || isImageOnlyVideoModel(capabilities)

export const isImageToVideoRequest = ({
  imageRefSupported,
  fromImage,
  imageOnly,
}: {
  readonly imageRefSupported: boolean
  readonly fromImage: boolean
  readonly imageOnly: boolean
}): boolean => imageRefSupported && (fromImage || imageOnly)

/** Whether the model's videos have sound whatever the user wants; null where the user decides. */
export function fixedVideoAudio(capabilities: readonly string[]): boolean | null {
  return capabilities.includes('video-audio-fixed') ? !capabilities.includes('video-audio-off') : null
}

/** How a task or a sample names its ratio; null where there is nothing to name. */
export function videoRatioLabel(ratio: string | null | undefined): string | null {
  if (!ratio) return null
  return ratio === 'adaptive' ? translate('自适应画幅') : ratio
}
