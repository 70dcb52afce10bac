/** A build number, or one to three numbers joined by dots. */
export type Version = number | string

/** Null unless every part is a whole number that can be compared exactly, and the first is above 0. */
export function parseVersionParts(version: unknown): readonly number[] | null {
  if (typeof version !== 'number' && typeof version !== 'string') return null
  const text = String(version)
  if (!/^\d+(\.\d+){0,2}$/.test(text)) return null
  const parts = text.split('.').map(Number)
  return parts[0] !== 0 && parts.every(Number.isSafeInteger) ? parts : null
}

/** 1, 0 or -1; null when either side is no version. */
export function compareVersions(a: unknown, b: unknown): -1 | 0 | 1 | null {
  const left = parseVersionParts(a)
  const right = parseVersionParts(b)
  if (!left || !right) return null
  for (const index of [0, 1, 2]) {
    const difference = (left[index] ?? 0) - (right[index] ?? 0)
    if (difference !== 0) return difference > 0 ? 1 : -1
  }
  return 0
}
