// @vitest-environment jsdom
import { beforeEach, expect, it, vi } from 'vitest'

beforeEach(() => {
  sessionStorage.clear()
  vi.resetModules()
})

it('does not begin anew with a drawing that the last page did not survive', async () => {
  const lastPage = await import('./drawingGuard')
  void lastPage.drawGuarded('deadly', () => new Promise(() => {}))
  await lastPage.drawGuarded('harmless', async () => {})

  vi.resetModules()
  const { drawGuarded } = await import('./drawingGuard')
  await expect(drawGuarded('deadly', async () => 'drawn')).rejects.toThrow()
  expect(await drawGuarded('harmless', async () => 'drawn')).toBe('drawn')
})

it('refuses a packet of a billion bits before it is drawn', async () => {
  const { drawDiagram } = await import('./drawDiagram')
  await expect(drawDiagram('id', 'packet-beta\n+999999999: "x"')).rejects.toThrow('too long')
})
