import { expect, it, vi } from 'vitest'
import { fetchPart, isClaimed } from './missingPart'
import { fetchTool } from './missingTool'
import type { Recovery } from './recovery'

const missing = () => new TypeError('Failed to fetch dynamically imported module: https://qc.example/a.js')

it.each<[string, { fails: number; served: boolean; recovery?: Recovery }, string | RegExp, number]>([
  ['is there', { fails: 0, served: true }, 'fetched', 0],
  ['cannot be reached, nor can the page', { fails: 9, served: false }, 'offline', 0],
  ['was out of reach for a moment', { fails: 1, served: true }, 'fetched', 0],
  ['is gone while the page is there', { fails: 9, served: true, recovery: 'leaving' }, 'leaving', 1],
  ['is gone from the new build too', { fails: 9, served: true, recovery: 'refused' }, /dynamically/, 1],
])('a part that %s', async (_, { fails, served, recovery = 'leaving' }, expected, recoveries) => {
  const load = vi.fn(async () => {
    if (load.mock.calls.length <= fails) throw missing()
  })
  const recover = vi.fn(async () => recovery)
  const outcome = await fetchPart(load, { isServed: async () => served, recover }).catch(String)
  expect(outcome).toMatch(expected)
  expect(recover).toHaveBeenCalledTimes(recoveries)
})

it('does not take a part that crashes for one that is missing', async () => {
  const recover = vi.fn(async () => 'leaving' as const)
  const load = () => Promise.reject(new Error('boom'))
  await expect(fetchPart(load, { isServed: async () => true, recover })).rejects.toThrow('boom')
  expect(recover).not.toHaveBeenCalled()
})

it('asks once more for a tool, then says why it is missing instead of renewing the page', async () => {
  const failures = [missing(), missing(), missing(), missing()]
  const load = vi.fn(async () => 'tool')
  const failTwice = () => failures.splice(0, 2).map(error => load.mockRejectedValueOnce(error) && error)
  load.mockRejectedValueOnce(missing())
  expect(await fetchTool(load, async () => true)).toBe('tool')
  for (const [isServed, reason] of [
    [true, /新版本/],
    [false, /网络/],
  ] as const) {
    const errors = failTwice()
    await expect(fetchTool(load, async () => isServed)).rejects.toThrow(reason)
    expect(errors.every(isClaimed)).toBe(true)
  }
})
