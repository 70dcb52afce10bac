// @vitest-environment jsdom
import { afterEach, beforeEach, expect, it, vi } from 'vitest'

beforeEach(() => {
  localStorage.clear()
  vi.resetModules()
})
afterEach(() => vi.useRealTimers())

it('does not begin anew with a drawing that the last page did not survive', async () => {
  vi.useFakeTimers()
  const lastPage = await import('./drawingGuard')
  await lastPage.drawGuarded('drawn', async () => {})
  void lastPage.drawGuarded('deadly', () => new Promise(() => {}))
  void lastPage.drawGuarded('waiting', () => new Promise(() => {}))

  vi.advanceTimersByTime(6000)
  vi.resetModules()
  const { drawGuarded } = await import('./drawingGuard')
  await expect(drawGuarded('deadly', async () => 'drawn')).rejects.toThrow()
  for (const harmless of ['drawn', 'waiting']) expect(await drawGuarded(harmless, async () => 1)).toBe(1)
})

it('knows the drawing that a page stands still at while it paints', async () => {
  vi.useFakeTimers()
  const { paintGuarded } = await import('./drawingGuard')
  paintGuarded('light')
  vi.advanceTimersByTime(1000)
  paintGuarded('heavy')
  vi.setSystemTime(Date.now() + 6000)
  vi.resetModules()
  const { isDeadly } = await import('./drawingGuard')
  expect(['light', 'heavy'].filter(isDeadly)).toEqual(['heavy'])
})

it('does not blame a drawing for other drawings that held up its frames', async () => {
  vi.useFakeTimers()
  const { drawGuarded, isDeadly, paintGuarded } = await import('./drawingGuard')
  paintGuarded('harmless')
  vi.advanceTimersByTime(501)
  await drawGuarded('heavy', async () => vi.setSystemTime(Date.now() + 6000))
  vi.advanceTimersByTime(1000)
  expect(isDeadly('harmless')).toBe(false)
})

it('does not blame a drawing at which a phone ended the page out of sight', async () => {
  vi.useFakeTimers()
  vi.spyOn(document, 'hidden', 'get').mockReturnValueOnce(true)
  void (await import('./drawingGuard')).drawGuarded('harmless', () => new Promise(() => {}))
  vi.advanceTimersByTime(6000)
  vi.resetModules()
  expect((await import('./drawingGuard')).isDeadly('harmless')).toBe(false)
})

it('gives a drawing another chance a day later', async () => {
  vi.useFakeTimers()
  void (await import('./drawingGuard')).drawGuarded('killed', () => new Promise(() => {}))
  vi.resetModules()
  const { isDeadly } = await import('./drawingGuard')
  vi.advanceTimersByTime(6000)
  expect(isDeadly('killed')).toBe(true)
  vi.advanceTimersByTime(24 * 60 * 60 * 1000)
  expect(isDeadly('killed')).toBe(false)
})

it('knows a deadly drawing although the clock was set back', async () => {
  vi.useFakeTimers()
  for (const hoursBack of [0, 2]) {
    vi.setSystemTime(Date.now() - hoursBack * 60 * 60 * 1000)
    vi.resetModules()
    void (await import('./drawingGuard')).drawGuarded('deadly', () => new Promise(() => {}))
  }
  vi.advanceTimersByTime(6000)
  vi.resetModules()
  expect((await import('./drawingGuard')).isDeadly('deadly')).toBe(true)
})

it('refuses a packet of a billion bits before it is drawn', async () => {
  const { renderDiagram } = await import('./drawingPage')
  for (const start of ['packet-beta', '%%{init: {}}%%packet']) {
    await expect(renderDiagram('id', `${start}\n+999999999: "x"`)).rejects.toThrow('too long')
  }
})
