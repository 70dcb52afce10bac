import { isAbortError } from '../device/failureKind'
import { isPageHidden } from './systemNotifications'

/** Whether this tab is the one that tells the user news. */
export interface NewsTab {
  readonly isTelling: () => boolean
  readonly leave: () => void
}

/**
 * Of all tabs that join under the same name, the one that was in sight last tells the news, so that nothing is
 * told twice, or where nobody looks.
 */
export function joinNewsTabs(name: string): NewsTab {
  // Browsers offer locks to secure pages alone. Elsewhere every tab tells.
  const locks: LockManager | undefined = navigator.locks
  if (!locks) return { isTelling: () => true, leave: () => {} }

  let isTelling = false
  let handOver = () => {}
  let waiting = new AbortController()
  const left = new AbortController()

  const tell = () => {
    if (left.signal.aborted) return
    isTelling = true
    return new Promise<void>(resolve => {
      handOver = resolve
    })
  }
  const askForTurn = async (isUrgent: boolean) => {
    waiting.abort()
    waiting = new AbortController()
    const { signal } = waiting
    try {
      await locks.request(name, isUrgent ? { steal: true } : { signal }, tell)
    } catch (error) {
      if (signal.aborted) return
      // Another tab has come into sight. This one tells again when that is closed, or is looked at itself.
      const isTakenOver = isAbortError(error)
      isTelling = !isTakenOver
      if (isTakenOver) void askForTurn(false)
    }
  }
  const onSight = () => {
    if (!isPageHidden() && !isTelling) void askForTurn(true)
  }

  void askForTurn(!isPageHidden())
  document.addEventListener('visibilitychange', onSight, { signal: left.signal })
  return {
    isTelling: () => isTelling,
    leave: () => {
      left.abort()
      waiting.abort()
      isTelling = false
      handOver()
    },
  }
}
