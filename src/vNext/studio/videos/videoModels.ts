import type { Model } from '../../core/api/types'
import { isModelUp } from '../../shell/kit/models'

// What the studio needs of the model list. A model without a price cannot be sold, and so not be used.

export const isVideoModel = (model: Model): boolean =>
  isModelUp(model) && model.capabilities.includes('video') && (model.videoPricePerSecondMicrounits ?? 0) > 0

/** Writes storyboards. */
export const isStoryModel = (model: Model): boolean => isModelUp(model) && model.capabilities.includes('text')

/** Reads lines over the shots of a film. */
export const isDubbingModel = (model: Model): boolean =>
  isModelUp(model) && model.capabilities.includes('tts') && (model.ttsPricePerKcharMicrounits ?? 0) > 0
