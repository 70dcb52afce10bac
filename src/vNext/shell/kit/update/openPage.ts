import { isNativeApp } from '../../../core/device/platform'
import { FAST_MIRROR_DOWNLOAD_URL, INSTALL_HELP_URL } from './addresses'

/** Opens an outside page over the app, or in a new window of the browser. */
export async function openOutsidePage(url: string): Promise<void> {
  if (isNativeApp()) {
    try {
      const { Browser } = await import('@capacitor/browser')
      await Browser.open({ url })
      return
    } catch {
      // This version of the shell has no browser of its own.
    }
  }
  window.open(url, '_blank', 'noopener')
}

export const openFastMirrorDownload = (): Promise<void> => openOutsidePage(FAST_MIRROR_DOWNLOAD_URL)
export const openInstallHelp = (): Promise<void> => openOutsidePage(INSTALL_HELP_URL)
