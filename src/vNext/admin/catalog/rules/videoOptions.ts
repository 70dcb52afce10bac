import type { AdminModel, ModelCapability } from '../../../core/api/types'
import { MAX_VIDEO_SECONDS, MIN_VIDEO_SECONDS } from '../../../studio/videoSeconds'

// What a video model can do is written into its capabilities, bit by bit; an editor shows it as options.

export interface VideoOptions {
  /** Makes a video from a picture. */
  readonly imageRef: boolean
  /** And from nothing else. */
  readonly imageOnly: boolean
  readonly ratio: 'free' | 'basic' | 'fixed'
  /** A video made from a picture has the picture's shape. */
  readonly ratioImageAuto: boolean
  readonly audio: 'user' | 'on' | 'off'
  /** As typed: one number or nothing. */
  readonly secondsMin: string
  readonly secondsDefault: string
  /** As typed: numbers with commas between them. */
  readonly secondsOnly: string
}

const VIDEO_OPTION_CAPABILITIES: ReadonlySet<string> = new Set<ModelCapability>([
  'video-image-ref',
  'video-image-only',
  'video-ratio-basic',
  'video-ratio-fixed',
  'video-ratio-image-auto',
  'video-audio-fixed',
  'video-audio-off',
])

export const isVideoOptionCapability = (capability: string): boolean =>
  VIDEO_OPTION_CAPABILITIES.has(capability) || /^video-seconds-(min|default|only)-\d+$/.test(capability)

const ascending = (values: Iterable<number>): number[] => [...values].sort((a, b) => a - b)

/** The numbers of capabilities such as "video-seconds-min-6", for the prefix "video-seconds-min". */
export function capabilityNumbers(capabilities: readonly string[], prefix: string): number[] {
  const digits = capabilities
    .filter(capability => capability.startsWith(`${prefix}-`))
    .map(capability => capability.slice(prefix.length + 1))
    .filter(rest => /^\d+$/.test(rest))
  return ascending(digits.map(Number))
}

export function videoOptionsFromCapabilities(model: Pick<AdminModel, 'capabilities'> | null): VideoOptions {
  const capabilities = model?.capabilities ?? []
  const has = (capability: ModelCapability) => capabilities.includes(capability)
  const largest = (prefix: string) => String(capabilityNumbers(capabilities, prefix).at(-1) ?? '')
  return {
    imageRef: has('video-image-ref') || has('video-image-only'),
    imageOnly: has('video-image-only'),
    ratio: has('video-ratio-fixed') ? 'fixed' : has('video-ratio-basic') ? 'basic' : 'free',
    ratioImageAuto: has('video-ratio-image-auto'),
    audio: !has('video-audio-fixed') ? 'user' : has('video-audio-off') ? 'off' : 'on',
    secondsMin: largest('video-seconds-min'),
    secondsDefault: largest('video-seconds-default'),
    secondsOnly: capabilityNumbers(capabilities, 'video-seconds-only').join(','),
  }
}

/** The capabilities with the options written over whatever they said before. */
export function videoOptionsToCapabilities(
  capabilities: readonly ModelCapability[],
  options: VideoOptions,
): ModelCapability[] {
  const { imageOnly, ratio, ratioImageAuto, audio, secondsMin, secondsDefault, secondsOnly } = options
  const imageRef = options.imageRef || imageOnly
  const bits: readonly (ModelCapability | false)[] = [
    imageRef && 'video-image-ref',
    imageOnly && 'video-image-only',
    ratio === 'basic' && 'video-ratio-basic',
    ratio === 'fixed' && 'video-ratio-fixed',
    ratioImageAuto && imageRef && 'video-ratio-image-auto',
    audio !== 'user' && 'video-audio-fixed',
    audio === 'off' && 'video-audio-off',
    ...secondsIn(secondsMin).map(seconds => `video-seconds-min-${seconds}` as const),
    ...secondsIn(secondsDefault).map(seconds => `video-seconds-default-${seconds}` as const),
    ...secondsIn(secondsOnly).map(seconds => `video-seconds-only-${seconds}` as const),
  ]
  const others = capabilities.filter(capability => !isVideoOptionCapability(capability))
  return [...new Set([...others, ...bits.filter(bit => bit !== false)])]
}

const secondsIn = (text: string): number[] => parseVideoSeconds(text) ?? []

/** Whole seconds with spaces or commas of any kind between them; null where something else stands there. */
export function parseVideoSeconds(text: string): number[] | null {
  const pieces = text.split(/[\s,，、]+/).filter(piece => piece !== '')
  const seconds = pieces.map(piece => (/^\d{1,2}$/.test(piece) ? Number(piece) : Number.NaN))
  const areOffered = seconds.every(value => value >= MIN_VIDEO_SECONDS && value <= MAX_VIDEO_SECONDS)
  return areOffered ? ascending(new Set(seconds)) : null
}
