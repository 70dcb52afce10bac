// How long a video may be: a model says it with tags such as "video-seconds-min-6".

export const MIN_VIDEO_SECONDS = 4
export const MAX_VIDEO_SECONDS = 15

/** Offered where a model names no lengths of its own. */
export const VIDEO_SECONDS_PRESETS: readonly number[] = [4, 8, 12]

export type SecondsTag = 'video-seconds-min' | 'video-seconds-default' | 'video-seconds-only'

export interface VideoSecondsRules {
  readonly minSeconds: number
  readonly maxSeconds: number
  readonly defaultSeconds: number
  readonly presets: readonly number[]
  /** The only lengths that the model accepts; null where every whole second will do. */
  readonly allowedSeconds: readonly number[] | null
  readonly step: number
}

/** The seconds that the tags of one kind name; a tag outside the product's bounds is as good as absent. */
export function secondsTagValues(capabilities: readonly string[], prefix: SecondsTag): number[] {
  return capabilities
    .filter(tag => tag.startsWith(`${prefix}-`))
    .map(tag => tag.slice(prefix.length + 1))
    .filter(digits => /^\d+$/.test(digits))
    .map(Number)
    .filter(seconds => seconds >= MIN_VIDEO_SECONDS && seconds <= MAX_VIDEO_SECONDS)
}

export function videoSecondsRules(capabilities: readonly string[]): VideoSecondsRules {
  const floor = Math.max(MIN_VIDEO_SECONDS, ...secondsTagValues(capabilities, 'video-seconds-min'))
  const wanted = Math.max(floor, ...secondsTagValues(capabilities, 'video-seconds-default'))
  const only = ascending(secondsTagValues(capabilities, 'video-seconds-only').filter(value => value >= floor))
  const allowedSeconds = only.length > 0 ? only : null
  const minSeconds = only[0] ?? floor
  const maxSeconds = only.at(-1) ?? MAX_VIDEO_SECONDS
  const defaultSeconds = nearestAllowedSeconds(clamp(wanted, minSeconds, maxSeconds), allowedSeconds)
  return {
    minSeconds,
    maxSeconds,
    defaultSeconds,
    presets:
      allowedSeconds ??
      ascending([...VIDEO_SECONDS_PRESETS.filter(preset => preset >= minSeconds), defaultSeconds]),
    allowedSeconds,
    step: evenStep(only),
  }
}

/** The longer of two that are equally near. Without a list the value itself. */
export function nearestAllowedSeconds(value: number, allowed: readonly number[] | null): number {
  const [first, ...others] = allowed ?? []
  if (first === undefined) return value
  return others.reduce((nearest, seconds) => {
    const gain = Math.abs(nearest - value) - Math.abs(seconds - value)
    return gain > 0 || (gain === 0 && seconds > nearest) ? seconds : nearest
  }, first)
}

/** The length for what the user typed or dragged. */
export function clampVideoSeconds(value: number, rules: VideoSecondsRules): number {
  if (!Number.isFinite(value)) return rules.defaultSeconds
  return nearestAllowedSeconds(
    clamp(Math.round(value), rules.minSeconds, rules.maxSeconds),
    rules.allowedSeconds,
  )
}

/** The length to keep when other rules come into force: one that is too short now becomes the default. */
export function adoptVideoSeconds(value: number, rules: VideoSecondsRules): number {
  return value >= rules.minSeconds ? clampVideoSeconds(value, rules) : rules.defaultSeconds
}

const clamp = (value: number, min: number, max: number): number => Math.min(max, Math.max(min, value))

const ascending = (values: readonly number[]): number[] => [...new Set(values)].sort((a, b) => a - b)

function evenStep(values: readonly number[]): number {
  const steps = new Set(values.slice(1).map((value, index) => value - (values[index] ?? 0)))
  const [step] = steps
  return steps.size === 1 && step !== undefined ? step : 1
}
