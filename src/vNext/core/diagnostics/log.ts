import { getClientPlatform } from '../device/platform'
import { recordOf } from '../isRecord'
import { deviceStorage } from '../storage/safe'
import { redactedExcerpt } from './redact'

/** This build's identity; the updater compares the code. */
export const APP_BUILD = { code: 126, name: '1.1.23' } as const

export const DIAG_LOG_MAX_ENTRIES = 300

// A fixed name: devices in use have it.
const STORAGE_KEY = 'parley-diag-log'
const WRITE_DELAY_MS = 800
const MAX_REPORT_LENGTH = 300_000
const MAX_LENGTH = { t: 64, src: 80, msg: 600, stack: 1200 } as const

const LEVELS = ['error', 'warn', 'event'] as const
export type DiagnosticsLevel = (typeof LEVELS)[number]

export interface DiagnosticsLogEntry {
  readonly t: string
  readonly lv: DiagnosticsLevel
  readonly src: string
  readonly msg: string
  readonly stack?: string
}

export interface DiagnosticsReport {
  readonly reportVersion: 1
  readonly createdAt: string
  readonly app: typeof APP_BUILD
  readonly device: {
    readonly ua: string
    readonly platform: ReturnType<typeof getClientPlatform>
    readonly screen: string
    readonly viewport: string
    readonly lang: string
    readonly online: boolean
  }
  readonly errorCount: number
  readonly logs: readonly DiagnosticsLogEntry[]
}

let entries: DiagnosticsLogEntry[] = loadEntries()
let pendingWrite: ReturnType<typeof setTimeout> | null = null

export function logDiagnostic(level: DiagnosticsLevel, src: string, msg: string, stack?: string): void {
  // What the user or a page change cancelled is no fault.
  if (/aborterror|aborted/i.test(msg)) return
  const entry = normalizeDiagnosticEntry({ t: new Date().toISOString(), lv: level, src, msg, stack })
  entries = [...entries, entry].slice(-DIAG_LOG_MAX_ENTRIES)
  pendingWrite ??= setTimeout(writeEntries, WRITE_DELAY_MS)
}

/** Writes what waits at once: a page that is about to go would lose it. */
export function flushDiagnosticsLog(): void {
  if (pendingWrite !== null) writeEntries()
}

export function clearDiagnosticsLog(): void {
  cancelPendingWrite()
  entries = []
  deviceStorage.remove(STORAGE_KEY)
}

/** The report that feedback can attach, as JSON text of a bounded length. */
export function buildDiagnosticsReport(): string {
  const logs = entries.map(normalizeDiagnosticEntry)
  const report: DiagnosticsReport = {
    reportVersion: 1,
    createdAt: new Date().toISOString(),
    app: APP_BUILD,
    device: {
      ua: navigator.userAgent,
      platform: getClientPlatform(),
      screen: `${screen.width}x${screen.height}`,
      viewport: `${innerWidth}x${innerHeight}`,
      lang: navigator.language,
      online: navigator.onLine,
    },
    errorCount: logs.filter(entry => entry.lv === 'error').length,
    logs,
  }
  let text = JSON.stringify(report)
  for (const kept of [200, 100, 50]) {
    if (text.length <= MAX_REPORT_LENGTH) break
    text = JSON.stringify({ ...report, logs: logs.slice(-kept) })
  }
  return text
}

export function normalizeDiagnosticEntry(value: unknown): DiagnosticsLogEntry {
  const entry = recordOf(value)
  const text = (name: keyof typeof MAX_LENGTH) => redactedExcerpt(entry[name], MAX_LENGTH[name])
  return {
    t: text('t'),
    lv: LEVELS.find(level => level === entry.lv) ?? 'event',
    src: text('src'),
    msg: text('msg'),
    ...(entry.stack ? { stack: text('stack') } : {}),
  }
}

function loadEntries(): DiagnosticsLogEntry[] {
  const stored = deviceStorage.getJson(STORAGE_KEY)
  if (!Array.isArray(stored)) return []
  const loaded = stored.slice(-DIAG_LOG_MAX_ENTRIES).map(normalizeDiagnosticEntry)
  deviceStorage.setJson(STORAGE_KEY, loaded)
  return loaded
}

function writeEntries() {
  cancelPendingWrite()
  deviceStorage.setJson(STORAGE_KEY, entries)
}

function cancelPendingWrite() {
  if (pendingWrite !== null) clearTimeout(pendingWrite)
  pendingWrite = null
}
