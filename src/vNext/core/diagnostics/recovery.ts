import { tabStorage } from '../storage/safe'
import { flushDiagnosticsLog, logDiagnostic } from './log'

export const CRASH_RECOVER_KEY = 'qc-crash-recover'
export const CRASH_RECOVER_WINDOW_MS = 60_000
export const CRASH_RECOVER_MAX_AUTO = 2

/** How long a page may take to leave; until then further failures belong to the same recovery. */
const LEAVING_MS = 10_000

const STALE_CHUNK =
  /dynamically imported module|importing a module script|failed to load module script|unable to preload css|expected a .*module script/

/** Whether a failure means that this page is an older build, whose parts have left the server. */
export function isStaleChunkError(error: unknown): boolean {
  const message = typeof error === 'object' && error !== null && 'message' in error ? error.message : error
  return STALE_CHUNK.test(String(message ?? '').toLowerCase())
}

/** The page as a recovery sees it. */
export interface RecoverablePage {
  readonly href: () => string
  readonly reload: () => void
  readonly replace: (href: string) => void
  readonly clearCaches: () => Promise<void>
}

type CounterStorage = Pick<typeof tabStorage, 'getJson' | 'setJson'>

interface RecoveryCount {
  readonly at: number
  readonly count: number
}

export function createCrashRecovery(page: RecoverablePage, storage: CounterStorage, now = Date.now) {
  let leavingSince = Number.NEGATIVE_INFINITY

  function currentCount(): number {
    const { at, count } = readCount(storage.getJson(CRASH_RECOVER_KEY)) ?? countFromAddress(page.href())
    return now() - at > CRASH_RECOVER_WINDOW_MS ? 0 : count
  }

  function startCrashRecovery(reason: string): void {
    const count = currentCount() + 1
    const at = now()
    leavingSince = at
    logDiagnostic('event', 'recover', `崩溃恢复第 ${count} 次（${reason}）`)
    flushDiagnosticsLog()
    const stored =
      storage.setJson(CRASH_RECOVER_KEY, { at, count }) &&
      readCount(storage.getJson(CRASH_RECOVER_KEY))?.count === count
    // Without the tab's storage the address keeps the count, or a missing part would reload for ever.
    const mark = at.toString(36) + (stored ? '' : `.${count}`)

    if (count === 1) {
      if (stored) page.reload()
      else page.replace(withRecoveryMark(page.href(), mark))
      return
    }
    const start = new URL(page.href())
    start.search = `?_r=${mark}`
    start.hash = '#/'
    void page.clearCaches().then(() => page.replace(start.href))
  }

  /** Starts a recovery unless this page had its share; false tells the caller to show its error. */
  function tryAutoRecover(reason: string): boolean {
    // One missing part is often reported twice: by the loader and by whoever waited for it.
    if (now() - leavingSince < LEAVING_MS) return true
    if (currentCount() >= CRASH_RECOVER_MAX_AUTO) {
      logDiagnostic('warn', 'recover', `自动恢复已达上限，改为显示错误界面（${reason}）`)
      return false
    }
    startCrashRecovery(reason)
    return true
  }

  return { startCrashRecovery, tryAutoRecover }
}

const numberOr0 = (value: unknown) => (typeof value === 'number' ? value : 0)

function readCount(stored: unknown): RecoveryCount | null {
  if (typeof stored !== 'object' || stored === null) return null
  const { at, count } = stored as Record<string, unknown>
  return { at: numberOr0(at), count: numberOr0(count) }
}

function countFromAddress(href: string): RecoveryCount {
  const [at = '', count] = new URL(href).searchParams.get('_r')?.split('.') ?? []
  return count ? { at: Number.parseInt(at, 36) || 0, count: Number(count) || 0 } : { at: 0, count: 0 }
}

function withRecoveryMark(href: string, mark: string): string {
  const address = new URL(href)
  address.searchParams.set('_r', mark)
  return address.href
}

/** Empties the browser's response cache; a failure only leaves an entry behind. */
export async function clearResponseCaches(): Promise<void> {
  try {
    await Promise.all((await caches.keys()).map(name => caches.delete(name)))
  } catch {
    // Not offered on this address, or refused.
  }
}

/** Recovers now, whatever the count: for a button that the user pressed. */
export const { startCrashRecovery, tryAutoRecover } = createCrashRecovery(
  {
    href: () => location.href,
    reload: () => location.reload(),
    replace: href => location.replace(href),
    clearCaches: clearResponseCaches,
  },
  tabStorage,
)
