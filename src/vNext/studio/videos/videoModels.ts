import type { Model } from '../../core/api/types'

// What the studio needs of the model list. A model without a price cannot be sold, and so not be used.

const isListed = ({ status }: Model) => status !== 'offline'

export const isVideoModel = (model: Model): boolean =>
  isListed(model) && model.capabilities.includes('video') && (model.videoPricePerSecondMicrounits ?? 0) > 0

/** Writes storyboards. */
export const isStoryModel = (model: Model): boolean => isListed(model) && model.capabilities.includes('text')

/** Reads lines over the shots of a film. */
export const isDubbingModel = (model: Model): boolean =>
  isListed(model) && model.capabilities.includes('tts') && (model.ttsPricePerKcharMicrounits ?? 0) > 0
