/** The shell's bridge, as far as it must be known before its library is loaded. */
interface NativeBridge {
  Capacitor?: { isNativePlatform?: () => boolean; getPlatform?: () => string }
  androidBridge?: unknown
  webkit?: { messageHandlers?: { bridge?: unknown } }
}

export type ClientPlatform = 'browser' | 'ios-app' | 'android-apk'
export type AppPlatform = 'web' | 'android-app' | 'ios-app' | 'native-app'

function platformName(bridge: NativeBridge): string {
  if (bridge.Capacitor?.getPlatform) return bridge.Capacitor.getPlatform()
  // Early in a page the bridge may be there without its questions; these are the signs it goes by itself.
  if (bridge.androidBridge) return 'android'
  return bridge.webkit?.messageHandlers?.bridge ? 'ios' : 'web'
}

/** Whether the page runs inside the phone shell. */
export function isNativeRuntime(): boolean {
  try {
    const bridge = globalThis as NativeBridge
    return bridge.Capacitor?.isNativePlatform?.() ?? platformName(bridge) !== 'web'
  } catch {
    return false
  }
}

export const isNativeApp = isNativeRuntime

function nativePlatformName(): string {
  try {
    return platformName(globalThis as NativeBridge).toLowerCase()
  } catch {
    return ''
  }
}

const APP_PLATFORMS: Readonly<Record<string, AppPlatform>> = { android: 'android-app', ios: 'ios-app' }

export function getNativePlatform(): AppPlatform {
  return isNativeRuntime() ? (APP_PLATFORMS[nativePlatformName()] ?? 'native-app') : 'web'
}

/** The coarser name that the diagnostics report carries. */
export function getClientPlatform(): ClientPlatform {
  if (!isNativeRuntime()) return 'browser'
  return nativePlatformName() === 'ios' ? 'ios-app' : 'android-apk'
}
