import { beforeEach, describe, expect, it } from 'vitest'
import { type SafeStorage, safeStorage } from '../storage/safe'
import { createCrashRecovery, isStaleChunkError } from './recovery'

const START = 'https://qc.example/app/?lang=en#/chat'

/** A tab whose page starts anew after each recovery, as a reload does. */
function openTab(storage: Pick<SafeStorage, 'getJson' | 'setJson'>) {
  const tab = { href: START, time: 1_800_000_000_000, visits: [] as string[], clearedCaches: 0, served: true }
  const startPage = () =>
    createCrashRecovery(
      {
        href: () => tab.href,
        reload: () => tab.visits.push('reload'),
        replace: href => {
          tab.href = href
          tab.visits.push(href)
        },
        clearCaches: async () => {
          tab.clearedCaches += 1
        },
        isServed: async () => tab.served,
      },
      storage,
      () => tab.time,
    )
  return { tab, startPage }
}

function memoryStorage() {
  const items = new Map<string, string>()
  return safeStorage(
    () =>
      ({
        getItem: (key: string) => items.get(key) ?? null,
        setItem: (key: string, value: string) => items.set(key, value),
      }) as unknown as Storage,
  )
}

const refusedStorage = safeStorage(() => undefined)

describe('crash recovery', () => {
  let storage: SafeStorage
  beforeEach(() => {
    storage = memoryStorage()
  })

  it('reloads, then starts over without caches, then gives up', async () => {
    const { tab, startPage } = openTab(storage)
    expect(await startPage().tryAutoRecover('a')).toBe('leaving')
    tab.time += 5000
    expect(await startPage().tryAutoRecover('b')).toBe('leaving')
    await Promise.resolve()
    expect(tab.visits).toEqual(['reload', `https://qc.example/app/?_r=${tab.time.toString(36)}#/`])
    expect(tab.clearedCaches).toBe(1)
    tab.time += 59_000
    expect(await startPage().tryAutoRecover('c')).toBe('refused')
    tab.time += 2000
    expect(await startPage().tryAutoRecover('d')).toBe('leaving')
  })

  it('counts one failure once, however often it is reported', async () => {
    const { tab, startPage } = openTab(storage)
    const page = startPage()
    const reports = [page.tryAutoRecover('loader'), page.tryAutoRecover('boundary')]
    expect(await Promise.all(reports)).toEqual(['leaving', 'leaving'])
    expect(tab.visits).toEqual(['reload'])
  })

  it('stays, and counts nothing, while the server does not answer', async () => {
    const { tab, startPage } = openTab(storage)
    tab.served = false
    for (const reason of ['a', 'b', 'c']) expect(await startPage().tryAutoRecover(reason)).toBe('offline')
    expect(tab.visits).toEqual([])
    tab.served = true
    expect(await startPage().tryAutoRecover('d')).toBe('leaving')
    expect(tab.visits).toEqual(['reload'])
  })

  it('still gives up when the tab keeps nothing, and a press of the button still recovers', async () => {
    const { tab, startPage } = openTab(refusedStorage)
    expect(await startPage().tryAutoRecover('a')).toBe('leaving')
    expect(new URL(tab.href)).toMatchObject({ pathname: '/app/', hash: '#/chat' })
    expect(new URL(tab.href).searchParams.get('lang')).toBe('en')
    expect(await startPage().tryAutoRecover('b')).toBe('leaving')
    await Promise.resolve()
    expect(await startPage().tryAutoRecover('c')).toBe('refused')
    startPage().startCrashRecovery('button')
    await Promise.resolve()
    expect(tab.visits).toHaveLength(3)
  })
})

it.each([
  [new TypeError('Failed to fetch dynamically imported module: https://a/b.js'), true],
  [{ message: 'Importing a module script failed.' }, true],
  ['Unable to preload CSS for /a.css', true],
  ['Expected a JavaScript-or-Wasm module script but the server responded with "text/html"', true],
  [new TypeError('Failed to fetch'), false],
  [null, false],
])('tells a stale build by its message: %s', (error, expected) => {
  expect(isStaleChunkError(error)).toBe(expected)
})
