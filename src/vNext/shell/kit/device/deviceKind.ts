export { isNativeApp as isInNativeShell } from '../../../core/device/platform'

interface ClientHints {
  userAgentData?: { mobile?: boolean }
}

export function isMobileDevice(): boolean {
  if ((navigator as ClientHints).userAgentData?.mobile) return true
  if (/android|iphone|ipad|ipod/i.test(navigator.userAgent)) return true
  // An iPad that asks for desktop pages calls itself a Mac; Macs have no touch screen.
  return navigator.platform === 'MacIntel' && navigator.maxTouchPoints > 1
}
