import type { ApiPart } from '../engine/api'
import type { DemoContext } from '../engine/context'
import { createBroadcastOperations } from './contentDesk/broadcasts'
import { createSuggestionOperations } from './contentDesk/suggestions'
import { createVideoSampleOperations } from './contentDesk/videoSamples'

/** What operators publish to the users. */
export function createContentDeskDomain(context: DemoContext) {
  return {
    admin: {
      ...createBroadcastOperations(context),
      ...createSuggestionOperations(context),
      ...createVideoSampleOperations(context),
    },
  } satisfies ApiPart
}
