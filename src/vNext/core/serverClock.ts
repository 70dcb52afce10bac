// Clocks of devices are often hours off: by a time zone set by hand, or by a second operating system.

/** What an answer's way takes, and what no label would show. */
const TOLERANCE_MS = 30_000

let aheadMs = 0
const listeners = new Set<() => void>()

/** Notes how far this device's clock is from the backend's, which was asked for its time at `askedAt`. */
export function noteServerTime(serverTime: string, askedAt: number): void {
  const now = Date.now()
  // A device that slept meanwhile reads an old time.
  if (now - askedAt > TOLERANCE_MS) return
  const ahead = now - Date.parse(serverTime)
  if (!(Math.abs(ahead - aheadMs) > TOLERANCE_MS)) return
  aheadMs = Math.abs(ahead) > TOLERANCE_MS ? ahead : 0
  for (const listener of [...listeners]) listener()
}

/** The present time of the backend, for whatever it keeps until a certain moment. */
export const serverNow = (): number => Date.now() - aheadMs

/** When something that the backend dates happened, on this device's clock. */
export const onDeviceClock = (serverTime: string): number => Date.parse(serverTime) + aheadMs

export function onServerClock(listener: () => void): () => void {
  listeners.add(listener)
  return () => {
    listeners.delete(listener)
  }
}
