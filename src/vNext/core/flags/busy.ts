// How many sheets, dialogs, players and tours lie over the page. What must not cover them waits for 0.
let count = 0
const keyed = new Map<string, number>()
const listeners = new Set<() => void>()

export const ONBOARDING_GUIDE_BUSY_KEY = 'onboarding-guide'
export const WORKBENCH_TOUR_BUSY_KEY = 'workbench-tour'

export function beginBusy(key?: string): void {
  count += 1
  if (key !== undefined) keyed.set(key, (keyed.get(key) ?? 0) + 1)
  notify()
}

export function endBusy(key?: string): void {
  count = Math.max(0, count - 1)
  if (key !== undefined) {
    const left = (keyed.get(key) ?? 0) - 1
    if (left > 0) keyed.set(key, left)
    else keyed.delete(key)
  }
  notify()
}

export const busyCount = (): number => count
export const isBusy = (): boolean => count > 0
export const isBusyKey = (key: string): boolean => keyed.has(key)

export function onBusyChange(listener: () => void): () => void {
  listeners.add(listener)
  return () => listeners.delete(listener)
}

function notify(): void {
  for (const listener of [...listeners]) listener()
}
