import { afterEach, beforeEach, expect, it, vi } from 'vitest'

type Call = [plugin: string, method: string, options: unknown]
let calls: Call[]

/** The part of the shell's bridge that a page finds at its start. */
function enterShell(methods: string[]) {
  vi.stubGlobal('androidBridge', { postMessage: () => {} })
  vi.stubGlobal('Capacitor', {
    PluginHeaders: [{ name: 'NativeSSE', methods: methods.map(name => ({ name, rtype: 'promise' })) }],
    nativePromise: async (...call: Call) => {
      calls.push(call)
      return { value: 'kept' }
    },
  })
}

beforeEach(() => {
  calls = []
  vi.resetModules()
})
afterEach(() => {
  vi.unstubAllGlobals()
})

it('offers the calls of this shell, and only those', async () => {
  enterShell(['secureGet', 'secureSet'])
  const { loadNativeSse } = await import('./nativeSse')
  const shell = await loadNativeSse()
  expect(Object.keys(shell)).toEqual(['secureGet', 'secureSet'])
  await shell.secureSet?.({ value: 'a' })
  expect(await shell.secureGet?.()).toEqual({ value: 'kept' })
  expect(calls.map(([plugin, method]) => [plugin, method])).toEqual([
    ['NativeSSE', 'secureSet'],
    ['NativeSSE', 'secureGet'],
  ])
})

it('offers nothing in a browser', async () => {
  const { loadNativeSse } = await import('./nativeSse')
  expect(await loadNativeSse()).toEqual({})
})
