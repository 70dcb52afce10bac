import type { QichuanApi } from '../../core/api/QichuanApi'
import { createFactory, type Factory, type FactoryHost } from './createFactory'
import type { FactoryModels } from './factoryState'

interface LatestHost {
  readonly current: FactoryHost
}

/** Where one user's factory stands: while it is open, and until a storyboard that was ordered has come. */
export interface FactoryPlace {
  readonly factory: Factory
  /** Answers the way to leave it. */
  open(host: LatestHost): () => void
}

const desks = new WeakMap<QichuanApi, Map<string | null, FactoryPlace>>()

export function factoryPlaceOf(
  api: QichuanApi,
  userId: string | null,
  firstHost: LatestHost,
  models: FactoryModels,
): FactoryPlace {
  const desk = desks.get(api) ?? new Map<string | null, FactoryPlace>()
  desks.set(api, desk)
  const known = desk.get(userId)
  if (known) return known

  let host = firstHost
  let isOpen = false
  const factory = createFactory({
    userId,
    models,
    host: () => host.current,
    successor: () => desk.get(userId)?.factory,
  })
  const place: FactoryPlace = {
    factory,
    open(next) {
      host = next
      isOpen = true
      desk.set(userId, place)
      return () => {
        isOpen = false
        factory.leave()
      }
    },
  }
  // The draft holds all that is worth coming back to.
  factory.store.subscribe(({ writingSince }) => {
    if (!isOpen && writingSince === null && desk.get(userId) === place) desk.delete(userId)
  })
  return place
}
