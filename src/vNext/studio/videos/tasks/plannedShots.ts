import { isRecord } from '../../../core/isRecord'
import { accountDataKey } from '../../../core/storage/keys'
import { deviceStorage } from '../../../core/storage/safe'
import type { Placed } from './seriesShots'

// The backend knows only the shots that it has accepted. Which ones a series was to have is known where it was sent.

const MAX_SERIES = 100

const plansKey = (userId: string) => accountDataKey(userId, 'videos.plannedShots')

function readPlans(userId: string): Readonly<Record<string, unknown>> {
  const stored = deviceStorage.getJson(plansKey(userId))
  return isRecord(stored) ? stored : {}
}

/** The places of a series as it was last sent; none where this device did not send it. */
export function readPlannedShots(userId: string, seriesId: string): readonly number[] {
  const places = readPlans(userId)[seriesId]
  return Array.isArray(places) ? places.filter(place => typeof place === 'number') : []
}

export function notePlannedShots(userId: string, seriesId: string, shots: readonly Placed[]): void {
  const { [seriesId]: _, ...others } = readPlans(userId)
  const places = shots.map(({ shotIndex }) => shotIndex)
  const plans = [...Object.entries(others), [seriesId, places]].slice(-MAX_SERIES)
  deviceStorage.setJson(plansKey(userId), Object.fromEntries(plans))
}

/** Whoever takes a shot out of the storyboard does not miss it. */
export function dropPlannedShot(userId: string, seriesId: string, { shotIndex }: Placed): void {
  const places = readPlannedShots(userId, seriesId)
  const rest = places.filter(place => place !== shotIndex)
  if (rest.length < places.length)
    notePlannedShots(
      userId,
      seriesId,
      rest.map(shotIndex => ({ shotIndex })),
    )
}
