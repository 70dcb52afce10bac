import { BUILD_SETTINGS } from '../../core/settings'

export interface InstallTarget {
  readonly platform: 'ios' | 'android'
  readonly url: string
}

/** Stands beside the page, which may be in a folder. */
export const IOS_GUIDE_PAGE_URL = `${BUILD_SETTINGS.appHost || '.'}/ios.html`
export const ANDROID_DOWNLOAD_PAGE_URL = `${BUILD_SETTINGS.publicHost}/dl`

/** Where a phone's browser gets the app; null where there is none to get, or it is installed already. */
export function installTargetFor(
  userAgent: string,
  isStandalone: boolean,
  hasPublicSite = BUILD_SETTINGS.publicHost !== '',
): InstallTarget | null {
  if (isStandalone) return null
  if (/iphone|ipod|ipad/i.test(userAgent)) return { platform: 'ios', url: IOS_GUIDE_PAGE_URL }
  const isAndroid = hasPublicSite && /android/i.test(userAgent)
  return isAndroid ? { platform: 'android', url: ANDROID_DOWNLOAD_PAGE_URL } : null
}

export const GETAPP_SNOOZE_KEY = 'qc.vnext.getapp.snoozedAt'
const GETAPP_SNOOZE_MS = 7 * 24 * 60 * 60 * 1000

export function isGetAppSnoozeOver(stored: string | null, now: number): boolean {
  const snoozedAt = Number(stored ?? Number.NaN)
  return !Number.isFinite(snoozedAt) || now - snoozedAt >= GETAPP_SNOOZE_MS
}
