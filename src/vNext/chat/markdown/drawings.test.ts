// @vitest-environment jsdom
import { beforeEach, expect, it, vi } from 'vitest'

beforeEach(() => {
  sessionStorage.clear()
  vi.resetModules()
})

it('does not begin anew with a drawing that the last page did not survive', async () => {
  const lastPage = await import('./drawingGuard')
  await lastPage.drawGuarded('drawn', async () => {})
  void lastPage.drawGuarded('deadly', () => new Promise(() => {}))
  void lastPage.drawGuarded('waiting', () => new Promise(() => {}))

  vi.resetModules()
  const { drawGuarded } = await import('./drawingGuard')
  await expect(drawGuarded('deadly', async () => 'drawn')).rejects.toThrow()
  for (const harmless of ['drawn', 'waiting']) expect(await drawGuarded(harmless, async () => 1)).toBe(1)
})

it('refuses a packet of a billion bits before it is drawn', async () => {
  const { renderDiagram } = await import('./drawingPage')
  for (const start of ['packet-beta', '%%{init: {}}%%packet']) {
    await expect(renderDiagram('id', `${start}\n+999999999: "x"`)).rejects.toThrow('too long')
  }
})
