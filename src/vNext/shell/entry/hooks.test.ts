// @vitest-environment jsdom
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { claimFailure } from '../../core/diagnostics/missingPart'
import { tryAutoRecover } from '../../core/diagnostics/recovery'
import { installStaleChunkRecovery } from './hooks'

vi.mock('../../core/diagnostics/recovery', async original => ({
  ...(await original<typeof import('../../core/diagnostics/recovery')>()),
  tryAutoRecover: vi.fn(async () => 'leaving'),
}))

let uninstall = () => {}
beforeEach(() => {
  uninstall = installStaleChunkRecovery()
})
afterEach(() => uninstall())

it('renews the page for a missing part, unless whoever asked for it deals with that', async () => {
  const fail = async (claims: boolean) => {
    const payload = new TypeError('Failed to fetch dynamically imported module: https://qc.example/a.js')
    dispatchEvent(Object.assign(new Event('vite:preloadError'), { payload }))
    if (claims) claimFailure(payload)
    await new Promise(resolve => setTimeout(resolve, 5))
    return vi.mocked(tryAutoRecover).mock.calls.length
  }
  expect(await fail(true)).toBe(0)
  expect(await fail(false)).toBe(1)
})
