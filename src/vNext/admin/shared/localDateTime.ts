/** A moment as a field for date and time holds it: "2027-03-14T09:30", on this device's clock. */
export function toLocalDateTimeInput(time: number): string {
  const offset = new Date(time).getTimezoneOffset() * 60_000
  return new Date(time - offset).toISOString().slice(0, 16)
}
