import { isNativeRuntime } from '../../core/device/platform'

const PLUGIN_NAME = 'PayBrowser'

/** The application's own payment browser in the phone shell; it remembers the order placed in the code shop. */
export interface PayBrowserPlugin {
  open(options: { url: string }): Promise<void>
  pendingOrder(): Promise<{ tradeNo?: string; origin?: string } | null | undefined>
  /** The shop's own answer about the pending order, as text. */
  fetchPendingOrderInfo(): Promise<{ body?: string | null } | null | undefined>
  clearPendingOrder(): Promise<void>
}

/** Only the calls that this version of the shell offers. */
export type PayBrowser = Partial<PayBrowserPlugin>

export type BrowserOpen = (options: { url: string }) => Promise<void>

const CALLS = [
  'open',
  'pendingOrder',
  'fetchPendingOrderInfo',
  'clearPendingOrder',
] as const satisfies readonly (keyof PayBrowserPlugin)[]

interface PluginHeaders {
  Capacitor?: { PluginHeaders?: readonly { name: string; methods: readonly { name: string }[] }[] }
}

/** What the shell offers is known at once, without the bridge's library: a press cannot wait for it. */
function offeredCalls(plugin: string): readonly string[] | undefined {
  if (!isNativeRuntime()) return undefined
  const headers = (globalThis as PluginHeaders).Capacitor?.PluginHeaders
  return headers?.find(({ name }) => name === plugin)?.methods.map(({ name }) => name)
}

export function payBrowserPlugin(): PayBrowser | null {
  const offered = offeredCalls(PLUGIN_NAME)
  if (!offered) return null
  return Object.fromEntries(
    CALLS.filter(name => offered.includes(name)).map(name => [
      name,
      (options?: object) => call(name, options),
    ]),
  )
}

let connecting: Promise<{ bridge: PayBrowserPlugin }> | null = null

async function call(name: keyof PayBrowserPlugin, options?: object): Promise<unknown> {
  connecting ??= connect().catch(error => {
    connecting = null
    throw error
  })
  const { bridge } = await connecting
  return (bridge[name] as (options?: object) => Promise<unknown>)(options)
}

async function connect(): Promise<{ bridge: PayBrowserPlugin }> {
  const { registerPlugin } = await import('@capacitor/core')
  // Wrapped, because the bridge's object answers to every name, `then` included.
  return { bridge: registerPlugin<PayBrowserPlugin>(PLUGIN_NAME) }
}

/** Opens a page over the app: in the payment browser, or in the shell's standard one where that is missing. */
export function shellBrowserOpen(): BrowserOpen | undefined {
  const open = payBrowserPlugin()?.open
  if (open) return open
  if (!offeredCalls('Browser')?.includes('open')) return undefined
  return async options => {
    const { Browser } = await import('@capacitor/browser')
    await Browser.open(options)
  }
}
