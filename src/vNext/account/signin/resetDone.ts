// Kept outside the page: a reset signs this device out, which rebuilds the page before the answer is shown.
let isDone = false
const listeners = new Set<() => void>()

export const resetDone = {
  get: () => isDone,
  set(value: boolean) {
    isDone = value
    for (const listener of [...listeners]) listener()
  },
  subscribe(listener: () => void) {
    listeners.add(listener)
    return () => {
      listeners.delete(listener)
    }
  },
}
