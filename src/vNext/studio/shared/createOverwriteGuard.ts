const CONFIRM_MS = 5000
/** The second tap of a double tap answers no question. */
const DOUBLE_TAP_MS = 400

/** Answers whether a description may take the place of the written one. */
export type OverwriteGuard = (itemId: string, written: string, next: string) => boolean

/** What the user writes is replaced only by the second tap on the same item within five seconds. */
export function createOverwriteGuard(): OverwriteGuard {
  let warned: { readonly itemId: string; readonly at: number } | null = null
  return (itemId, written, next) => {
    const sinceWarning = warned?.itemId === itemId ? Date.now() - warned.at : Number.POSITIVE_INFINITY
    if (sinceWarning < DOUBLE_TAP_MS) return false
    const isConfirmed = sinceWarning <= CONFIRM_MS
    const losesNothing = ['', next.trim()].includes(written.trim())
    const may = isConfirmed || losesNothing
    warned = may ? null : { itemId, at: Date.now() }
    return may
  }
}
