const CONFIRM_MS = 5000

/** Answers whether a description may take the place of the written one. */
export type OverwriteGuard = (itemId: string, written: string, next: string) => boolean

/** What the user writes is replaced only by the second tap on the same item within five seconds. */
export function createOverwriteGuard(): OverwriteGuard {
  let warned: { readonly itemId: string; readonly at: number } | null = null
  return (itemId, written, next) => {
    const isConfirmed = warned?.itemId === itemId && Date.now() - warned.at <= CONFIRM_MS
    const losesNothing = ['', next.trim()].includes(written.trim())
    const may = isConfirmed || losesNothing
    warned = may ? null : { itemId, at: Date.now() }
    return may
  }
}
