import { formatDate } from '../../shell/kit/format'

/** The day of a moment on this device, as date fields take it: "2027-03-14". */
export const toLocalDateString = (time: number): string => formatDate(new Date(time).toISOString())

/** The first day that date fields offer for an expiry. */
export function tomorrowLocalDate(time: number = Date.now()): string {
  const date = new Date(time)
  return toLocalDateString(date.setDate(date.getDate() + 1))
}
