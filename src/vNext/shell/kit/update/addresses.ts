import { BUILD_SETTINGS } from '../../../core/settings'

export const OFFICIAL_DOWNLOAD_ORIGIN = BUILD_SETTINGS.publicHost
export const UPDATE_MANIFEST_URL = `${OFFICIAL_DOWNLOAD_ORIGIN}/downloads/latest.json`
export const INSTALL_HELP_URL = `${OFFICIAL_DOWNLOAD_ORIGIN}/install.html`
/** Not every deployment has one. */
export const HAS_FAST_MIRROR = BUILD_SETTINGS.mirrorHost !== ''
/** Where a browser in mainland China gets the package fast. */
export const FAST_MIRROR_DOWNLOAD_URL = `${BUILD_SETTINGS.mirrorHost}/dl`

const APPLE_BETA_HOST = 'beta.itunes.apple.com'
const APP_STORE_HOST = 'apps.apple.com'
const OWN_INVITATION = `https://testflight.apple.com/join/${BUILD_SETTINGS.testFlightCode}`

/** A package on the public web host itself: nothing in the address can lead the download elsewhere. */
export function isOfficialApkUrl(address: string): boolean {
  const url = parseUrl(address)
  return (
    url?.protocol === 'https:' &&
    url.origin === OFFICIAL_DOWNLOAD_ORIGIN &&
    [url.username, url.password, url.search, url.hash].every(part => part === '') &&
    url.pathname.startsWith('/downloads/') &&
    url.pathname.endsWith('.apk')
  )
}

/**
 * Nothing signs what a manifest says to iPhones, and anybody may invite to a test: only the operator's own
 * invitation counts, or a page of the App Store, whose apps are reviewed.
 */
export function isAllowedAppleUrl(address: string): boolean {
  const url = parseUrl(address)
  if (url?.protocol === 'https:' && url.host === APP_STORE_HOST) return true
  return BUILD_SETTINGS.testFlightCode !== '' && url?.href === OWN_INVITATION
}

export const isAppleAppId = (id: unknown): id is string => typeof id === 'string' && /^\d{6,12}$/.test(id)

/** Opens the app in TestFlight itself, without a page between. */
export function testFlightAppLink(appId: string | undefined): string | null {
  return isAppleAppId(appId) ? `itms-beta://${APPLE_BETA_HOST}/v1/app/${appId}` : null
}

function parseUrl(address: string): URL | null {
  try {
    return new URL(address)
  } catch {
    return null
  }
}
