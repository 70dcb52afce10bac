import { isNativeRuntime } from './platform'

const PLUGIN_NAME = 'NativeSSE'

export interface NativeNotification {
  title: string
  body: string
  channelId?: string
  channelName?: string
  imageBase64?: string
}

/** The application's own plugin in the phone shell. */
export interface NativeSsePlugin {
  secureGet(): Promise<{ value: string | null }>
  secureSet(options: { value: string }): Promise<void>
  secureRemove(): Promise<void>
  showNotification(options: NativeNotification): Promise<{ shown?: boolean } | undefined>
  openExternal(options: { url: string }): Promise<{ completed?: boolean } | undefined>
  /** The shell checks the package against the SHA-256 before it opens the installer. */
  installApk(options: { path: string; sha256: string }): Promise<void>
  requestNotifPermission(): Promise<void>
  /** The inset in CSS pixels. */
  getSafeArea(): Promise<{ top?: number }>
  setStatusBarStyle(options: { style: 'light' | 'dark'; color?: string }): Promise<void>
  /** Whether the shell takes messages to its plugins from the main frame alone. */
  getFrameRules(): Promise<{ mainFrameOnly?: boolean }>
}

/** Only the calls that this version of the shell offers; none in a browser. */
export type NativeSse = Partial<NativeSsePlugin>

const CALLS = [
  'secureGet',
  'secureSet',
  'secureRemove',
  'showNotification',
  'openExternal',
  'installApk',
  'requestNotifPermission',
  'getSafeArea',
  'setStatusBarStyle',
  'getFrameRules',
] as const satisfies readonly (keyof NativeSsePlugin)[]

interface PluginHeaders {
  PluginHeaders?: readonly { name: string; methods: readonly { name: string }[] }[]
}

let loading: Promise<NativeSse> | null = null

/** Fetches the bridge's library on first use, so that a browser never carries it. */
export function loadNativeSse(): Promise<NativeSse> {
  if (!isNativeRuntime()) return Promise.resolve({})
  loading ??= connect().catch(error => {
    loading = null
    throw error
  })
  return loading
}

async function connect(): Promise<NativeSse> {
  const { Capacitor, registerPlugin } = await import('@capacitor/core')
  const bridge = registerPlugin<NativeSsePlugin>(PLUGIN_NAME)
  const headers = (Capacitor as PluginHeaders).PluginHeaders
  const offered = headers?.find(header => header.name === PLUGIN_NAME)?.methods.map(method => method.name)
  // The bridge's own object answers to every name, `then` included, so it cannot pass through a promise.
  return Object.fromEntries(CALLS.filter(name => offered?.includes(name)).map(name => [name, bridge[name]]))
}
