import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import * as shop from './codeShop'
import { payBrowserPlugin, shellBrowserOpen } from './payBrowser'

const native = vi.fn<(plugin: string, method: string, options?: unknown) => Promise<unknown>>()

// Like the bridge's own objects, these answer to every name.
const bridge = (plugin: string) =>
  new Proxy({}, { get: (_target, method) => (options?: unknown) => native(plugin, String(method), options) })
vi.mock('@capacitor/core', () => ({ registerPlugin: bridge }))
vi.mock('@capacitor/browser', () => ({ Browser: bridge('Browser') }))

/** The part of the shell's bridge that a page finds at its start. */
function enterShell(plugins: Record<string, string[]>) {
  vi.stubGlobal('androidBridge', {})
  vi.stubGlobal('Capacitor', {
    PluginHeaders: Object.entries(plugins).map(([name, methods]) => ({
      name,
      methods: methods.map(method => ({ name: method })),
    })),
  })
}

beforeEach(() => {
  native.mockReset().mockResolvedValue(undefined)
})
afterEach(() => {
  vi.unstubAllGlobals()
})

it.each([
  ['PayBrowser', { Browser: ['open'], PayBrowser: ['open'] }],
  ['Browser', { Browser: ['open'], PayBrowser: ['pendingOrder'] }],
  ['Browser', { Browser: ['open'] }],
])('opens payment pages with %s where the shell offers %j', async (plugin, offered) => {
  enterShell(offered)
  await shellBrowserOpen()?.({ url: 'https://pay.example/' })
  expect(native).toHaveBeenCalledExactlyOnceWith(plugin, 'open', { url: 'https://pay.example/' })
})

it('leaves payment pages to browser windows elsewhere', () => {
  expect([payBrowserPlugin(), shellBrowserOpen()]).toEqual([null, undefined])
  enterShell({ PayBrowser: [], Browser: ['close'] })
  expect(shellBrowserOpen()).toBeUndefined()
})

const CALLS = ['pendingOrder', 'fetchPendingOrderInfo', 'clearPendingOrder']

it('reads and forgets the order placed in the code shop', async () => {
  const answers: Record<string, unknown> = {
    pendingOrder: { tradeNo: 'T1', origin: 'https://shop.example' },
    fetchPendingOrderInfo: { body: '{"code":1}' },
  }
  enterShell({ PayBrowser: CALLS })
  native.mockImplementation(async (_plugin, method) => answers[method])
  expect(await shop.readNativePendingOrder()).toEqual(answers.pendingOrder)
  expect(await shop.fetchNativePendingOrderInfo()).toBe('{"code":1}')
  await shop.clearNativePendingOrder()
  expect(native.mock.lastCall?.slice(0, 2)).toEqual(['PayBrowser', 'clearPendingOrder'])

  answers.pendingOrder = { tradeNo: 'T1' }
  answers.fetchPendingOrderInfo = undefined
  expect(await shop.readNativePendingOrder()).toBeNull()
  expect(await shop.fetchNativePendingOrderInfo()).toBeNull()
})

it('passes on only the failure to ask the shop', async () => {
  enterShell({ PayBrowser: CALLS })
  native.mockRejectedValue(new Error('offline'))
  expect(await shop.readNativePendingOrder()).toBeNull()
  await expect(shop.clearNativePendingOrder()).resolves.toBeUndefined()
  await expect(shop.fetchNativePendingOrderInfo()).rejects.toThrow('offline')
})

it.each([
  ['a browser', () => {}],
  ['a shell without these calls', () => enterShell({ PayBrowser: ['open'] })],
])('knows of no shop order in %s', async (_place, enter) => {
  enter()
  expect(await shop.readNativePendingOrder()).toBeNull()
  expect(await shop.fetchNativePendingOrderInfo()).toBeNull()
  await expect(shop.clearNativePendingOrder()).resolves.toBeUndefined()
})
