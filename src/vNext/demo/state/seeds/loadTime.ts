import { HOUR_MS } from '../../engine/days'

/** The time so many hours after the data was loaded; a negative number lies before it. */
export const demoTimeFromLoad = (loadedAt: number, hours: number): string =>
  new Date(loadedAt + hours * HOUR_MS).toISOString()
