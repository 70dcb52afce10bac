import { tabStorage } from '../storage/safe'
import { flushDiagnosticsLog, logDiagnostic } from './log'
import { isPageServed } from './pageServed'

export const CRASH_RECOVER_KEY = 'qc-crash-recover'
export const CRASH_RECOVER_WINDOW_MS = 60_000
export const CRASH_RECOVER_MAX_AUTO = 2

/** How long a page may take to leave; until then further failures belong to the same recovery. */
const LEAVING_MS = 10_000

const STALE_CHUNK =
  /dynamically imported module|importing a module script|failed to load module script|unable to preload css|expected a .*module script/

/**
 * Whether a part of the application could not be fetched: it left the server with an older build, or the
 * network is missing. Only the server can tell which.
 */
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
  /** Whether the server would hand the page out again. */
  readonly isServed: () => Promise<boolean>
}

export type Recovery =
  /** The page is about to start anew. */
  | 'leaving'
  /** Nobody answers: the page stays, since it could not come back. */
  | 'offline'
  /** The page had its share of automatic recoveries. */
  | 'refused'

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

  const isLeaving = () => now() - leavingSince < LEAVING_MS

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

  /** Starts a recovery unless this page had its share: the caller then shows its error. */
  async function tryAutoRecover(reason: string): Promise<Recovery> {
    if (isLeaving()) return 'leaving'
    if (currentCount() >= CRASH_RECOVER_MAX_AUTO) {
      logDiagnostic('warn', 'recover', `自动恢复已达上限，改为显示错误界面（${reason}）`)
      return 'refused'
    }
    if (!(await page.isServed())) return 'offline'
    // One missing part is often reported twice, and both reports waited for the same answer.
    if (!isLeaving()) startCrashRecovery(reason)
    return 'leaving'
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

/** For a button, once the server is known to answer, `startCrashRecovery` recovers whatever the count. */
export const { startCrashRecovery, tryAutoRecover } = createCrashRecovery(
  {
    href: () => location.href,
    reload: () => location.reload(),
    replace: href => location.replace(href),
    clearCaches: clearResponseCaches,
    isServed: isPageServed,
  },
  tabStorage,
)
