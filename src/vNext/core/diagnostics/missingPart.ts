import { isPageServed } from './pageServed'
import { isStaleChunkError, tryAutoRecover } from './recovery'

const claimed = new WeakSet<object>()

/** For whoever deals with the failure of a part: nothing else is done about it then. */
export function claimFailure(error: unknown): void {
  if (typeof error === 'object' && error !== null) claimed.add(error)
}

export const isClaimed = (error: unknown): boolean =>
  typeof error === 'object' && error !== null && claimed.has(error)

/** Asks once more for what could not be fetched: a connection that was away for a moment is no reason to leave the page. */
export async function fetchTwice<Part>(load: () => Promise<Part>, isServed = isPageServed): Promise<Part> {
  try {
    return await load()
  } catch (error) {
    if (!isStaleChunkError(error)) throw error
    claimFailure(error)
  }
  await isServed()
  return load()
}

export type PartOutcome =
  | 'fetched'
  /** The network is missing: worth another try once it is back. */
  | 'offline'
  /** It left the server with an older build: the page is about to load the new one. */
  | 'leaving'

/** Fetches a part that the user waits for. Throws when it is broken, or gone although the page was renewed. */
export async function fetchPart(
  load: () => Promise<void>,
  { isServed = isPageServed, recover = tryAutoRecover } = {},
): Promise<PartOutcome> {
  try {
    await load()
    return 'fetched'
  } catch (error) {
    if (!isStaleChunkError(error)) throw error
  }
  if (!(await isServed())) return 'offline'
  try {
    // The connection may have been away for a moment only, which is no reason to leave the page.
    await load()
    return 'fetched'
  } catch (error) {
    const recovery = await recover('页面渲染：旧版本残留')
    if (recovery === 'refused') throw error
    return recovery
  }
}
