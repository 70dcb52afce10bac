const resets = new Set<() => void>()

/** For caches that live in a module: what one user left in them must not be shown to the next. */
export function forgetWithUser(reset: () => void): void {
  resets.add(reset)
}

export function forgetUserMemory(): void {
  for (const reset of resets) reset()
}
