interface Failure {
  readonly name?: unknown
  readonly code?: unknown
  readonly message?: unknown
}

/** The user or the page called it off: nothing to report. */
export function isAbortError(error: unknown): boolean {
  return partsOf(error).name === 'AbortError' || /cancell?ed/i.test(textOf(error))
}

/** The native downloader was refused; its callers refresh the session and try again. */
export function isHttp401Error(error: unknown): boolean {
  return partsOf(error).code === 'HTTP_401' || /HTTP\D{0,3}401/.test(textOf(error))
}

/** The device is full. Phones say so in English. */
export const isNoSpaceError = (error: unknown): boolean =>
  /no space left|enospc|空间不足|存储已满/i.test(textOf(error))

// Anything can be thrown, and the phone shell's plugins do.
const partsOf = (error: unknown): Failure => (error ?? {}) as Failure
const textOf = (error: unknown): string => String(partsOf(error).message ?? error)
