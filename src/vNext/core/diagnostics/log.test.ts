// @vitest-environment jsdom
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest'

const KEY = 'parley-diag-log'

const loadLog = async () => {
  vi.resetModules()
  return import('./log')
}
const stored = () => JSON.parse(localStorage.getItem(KEY) ?? '[]')

beforeEach(() => {
  localStorage.clear()
  vi.useFakeTimers()
})
afterEach(() => vi.useRealTimers())

describe('diagnostics log', () => {
  it('redacts before it cuts, so that a secret at the cut does not escape', async () => {
    const log = await loadLog()
    log.logDiagnostic('error', 'js', `${'x'.repeat(580)}{"password":"hunter2-and-more"}`)
    vi.advanceTimersByTime(800)
    expect(stored()[0].msg).toHaveLength(600)
    expect(stored()[0].msg).not.toContain('hunter')
  })

  it('leaves out cancelled work and keeps the last 300 entries', async () => {
    localStorage.setItem(
      KEY,
      JSON.stringify(Array.from({ length: 500 }, (_, index) => ({ msg: `${index}` }))),
    )
    const log = await loadLog()
    expect(stored()).toHaveLength(300)
    log.logDiagnostic('warn', 'js', 'The request was Aborted')
    log.logDiagnostic('warn', 'js', 'newest')
    vi.advanceTimersByTime(800)
    expect([stored().length, stored()[0].msg, stored()[299].msg]).toEqual([300, '201', 'newest'])
  })

  it('writes nothing after it was cleared', async () => {
    const log = await loadLog()
    log.logDiagnostic('error', 'js', 'of the user who left')
    log.clearDiagnosticsLog()
    vi.advanceTimersByTime(5000)
    expect(localStorage.getItem(KEY)).toBeNull()
  })

  it('bounds the report and counts its errors', async () => {
    const log = await loadLog()
    for (let index = 0; index < 300; index += 1) {
      log.logDiagnostic('error', 'js', 'm'.repeat(600), 's'.repeat(1200))
    }
    const text = log.buildDiagnosticsReport()
    expect(text.length).toBeLessThanOrEqual(300_000)
    expect(JSON.parse(text)).toMatchObject({ reportVersion: 1, app: { code: 126 }, errorCount: 300 })
    expect(JSON.parse(text).logs).toHaveLength(100)
  })
})
