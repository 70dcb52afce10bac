import type { Model, VideoGenerationInput, Wallet } from '../../core/api/types'
import { hasSlotJob } from '../shared/slotJobs'
import {
  acceptsVideoReference,
  allowedVideoRatios,
  constrainVideoRatio,
  fixedVideoAudio,
  isImageOnlyVideoModel,
  type RatioChoice,
} from '../videos/rules/videoFrame'
import { adoptVideoSeconds, type VideoSecondsRules, videoSecondsRules } from '../videos/rules/videoSeconds'
import { type FactoryShot, type FactoryState, ROLE_IMAGE_SLOT } from './factoryState'

export const MIN_SERIES_SHOTS = 3
export const MAX_SERIES_SHOTS = 6

/** The chosen model while it is offered, else the cheapest. */
export function storyModelOf({ chatModels, storyModelId }: FactoryState): Model | null {
  const chosen = chatModels.find(({ id }) => id === storyModelId)
  const priceOf = (model: Model) => model.inputPricePerMillionMicrounits ?? 0
  const [first = null, ...others] = chatModels
  return (
    chosen ??
    others.reduce(
      (cheapest, model) => (cheapest && priceOf(model) < priceOf(cheapest) ? model : cheapest),
      first,
    )
  )
}

/** Null where there is none, and where the chosen one is gone: another one has another price. */
export function videoModelOf({
  videoModels,
  modelId,
  defaultVideoModelId,
}: Pick<FactoryState, 'videoModels' | 'modelId' | 'defaultVideoModelId'>): Model | null {
  const withId = (wanted: string | null) => videoModels.find(({ id }) => id === wanted)
  if (modelId !== '') return withId(modelId) ?? null
  return withId(defaultVideoModelId) ?? videoModels[0] ?? null
}

const usesRole = ({ roleDataUrl, skipRoleRef }: FactoryState): boolean => roleDataUrl !== null && !skipRoleRef

const ratiosOf = (state: FactoryState, { capabilities }: Model): ReadonlySet<RatioChoice> | null =>
  allowedVideoRatios({ capabilities, fromImage: usesRole(state) || isImageOnlyVideoModel(capabilities) })

/** The settings as the model in effect can fulfil them. */
export function fitSettings(state: FactoryState): FactoryState {
  const model = videoModelOf(state)
  if (!model) return state
  return {
    ...state,
    seconds: adoptVideoSeconds(state.seconds, videoSecondsRules(model.capabilities)),
    ratio: constrainVideoRatio(state.ratio, ratiosOf(state, model)),
  }
}

/** Something of a shot may be paid for: until a run has cleared it up, nothing may replace the shots. */
export const hasStoredRequest = ({ shots }: FactoryState): boolean => shots.some(({ request }) => request)

/** What shooting the series would mean now, and what stands in its way. */
export interface SeriesPlan {
  readonly model: Model | null
  readonly isModelGone: boolean
  readonly secondsRules: VideoSecondsRules
  readonly ratios: ReadonlySet<RatioChoice> | null
  /** Null where the user decides. */
  readonly fixedAudio: boolean | null
  readonly takesRole: boolean
  readonly needsRole: boolean
  /** There is a role picture, and the model cannot start from it. */
  readonly isRoleRefused: boolean
  readonly isRoleMissing: boolean
  readonly acceptedCount: number
  readonly openCount: number
  /** Of the shots that are still open. */
  readonly cost: number
  readonly canSubmitSeries: boolean
}

export function planSeries(state: FactoryState, wallet: Wallet | null): SeriesPlan {
  const { shots, seriesId, seconds } = state
  const model = videoModelOf(state)
  const capabilities = model?.capabilities ?? []
  const takesRole = acceptsVideoReference(capabilities)
  const needsRole = isImageOnlyVideoModel(capabilities)
  const isRoleRefused = model !== null && usesRole(state) && !takesRole
  const isRoleMissing = needsRole && !usesRole(state)

  const acceptedCount = shots.filter(({ state }) => state === 'accepted').length
  const openCount = shots.length - acceptedCount
  const cost = openCount * (model?.videoPricePerSecondMicrounits ?? 0) * seconds
  const isShort = wallet !== null && cost > wallet.availableMicrounits
  return {
    model,
    isModelGone: model === null && state.modelId !== '',
    secondsRules: videoSecondsRules(capabilities),
    ratios: model && ratiosOf(state, model),
    fixedAudio: fixedVideoAudio(capabilities),
    takesRole,
    needsRole,
    isRoleRefused,
    isRoleMissing,
    acceptedCount,
    openCount,
    cost,
    canSubmitSeries:
      !state.isShooting &&
      // Its storyboard would take the place of the shots under way.
      state.writingSince === null &&
      seriesId !== null &&
      model !== null &&
      !isRoleRefused &&
      !isRoleMissing &&
      shots.length >= MIN_SERIES_SHOTS &&
      openCount > 0 &&
      // A shot that is already paid for costs nothing when it is sent again.
      (!isShort || hasStoredRequest(state)) &&
      !hasSlotJob(state.roleJobs, ROLE_IMAGE_SLOT),
  }
}

/**
 * The body of a shot's request. Its idempotency key stands for this very text, so the order of the fields must
 * stay as it is.
 */
export const shotBody = (
  state: FactoryState,
  model: Model,
  { prompt, shotIndex }: FactoryShot,
  referenceImageId: string | null,
): VideoGenerationInput => ({
  model: model.id,
  prompt: prompt.trim(),
  seconds: state.seconds,
  generateAudio: fixedVideoAudio(model.capabilities) ?? state.generateAudio,
  ratio: constrainVideoRatio(state.ratio, ratiosOf(state, model)),
  referenceImageId,
  ...(state.seriesId !== null && { seriesId: state.seriesId }),
  shotIndex,
})
