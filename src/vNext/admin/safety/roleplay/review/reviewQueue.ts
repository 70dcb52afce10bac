import type { PublishRequest } from '../../../../core/api/types'

/** Where the reviewer is: by the request, for others may come or go above it. */
export interface ReviewPlace {
  readonly requestId: string
  /** Counts where that request is gone. */
  readonly index: number
}

export const QUEUE_START: ReviewPlace = { requestId: '', index: 0 }

/** The place of the request to show; 0 for an empty queue. */
export function indexInQueue(
  queue: readonly Pick<PublishRequest, 'id'>[],
  { requestId, index }: ReviewPlace,
): number {
  const found = queue.findIndex(({ id }) => id === requestId)
  return found >= 0 ? found : Math.max(0, Math.min(index, queue.length - 1))
}

export const placeAt = (queue: readonly Pick<PublishRequest, 'id'>[], index: number): ReviewPlace => ({
  requestId: queue[index]?.id ?? '',
  index,
})

/** The queue with a request that stays in it for now, also where it is settled by now. */
export const withHeld = <Request extends Pick<PublishRequest, 'id'>>(
  waiting: readonly Request[],
  held: Request | null,
  index: number,
): readonly Request[] =>
  held === null || waiting.some(({ id }) => id === held.id)
    ? waiting
    : [...waiting.slice(0, index), held, ...waiting.slice(index)]

/** Where to read on after a decision: from the top, but what was skipped comes last, the latest at the end. */
export function placeToReadOn(
  queue: readonly Pick<PublishRequest, 'id'>[],
  skipped: readonly string[],
): ReviewPlace {
  const turns = queue.map(({ id }) => skipped.indexOf(id))
  return placeAt(queue, Math.max(0, turns.indexOf(Math.min(...turns))))
}
