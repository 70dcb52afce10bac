import { loadNativeSse } from '../../../core/device/nativeSse'
import { isNativeApp } from '../../../core/device/platform'

export interface SystemNotification {
  readonly title: string
  readonly body: string
  readonly channelId?: string
  readonly channelName?: string
  /** A browser replaces an earlier notification with the same tag. */
  readonly tag?: string
  readonly imageDataUrl?: string | null
}

export const isPageHidden = (): boolean => document.visibilityState !== 'visible'

/** Resolves to whether the notification was shown; never rejects. */
export async function showSystemNotification(notification: SystemNotification): Promise<boolean> {
  try {
    const { showNotification } = await loadNativeSse()
    if (showNotification) {
      const answer = await showNotification(forShell(notification))
      return answer?.shown !== false
    }
    return showInBrowser(notification)
  } catch {
    // Phone browsers refuse notifications that a page makes by itself.
    return false
  }
}

/** Asks a browser that has not been asked yet; the phone shell is asked by the root. */
export function requestNotificationPermission(): void {
  if (isNativeApp()) return
  try {
    if (Notification.permission !== 'default') return
    // Old browsers answer nothing instead of a promise.
    void Promise.resolve(Notification.requestPermission()).catch(() => {})
  } catch {
    // A browser without notifications.
  }
}

function forShell({ title, body, channelId, channelName, imageDataUrl }: SystemNotification) {
  const comma = imageDataUrl?.indexOf(',') ?? -1
  return {
    title,
    body,
    ...(channelId && { channelId }),
    ...(channelName && { channelName }),
    ...(imageDataUrl && comma >= 0 && { imageBase64: imageDataUrl.slice(comma + 1) }),
  }
}

function showInBrowser({ title, body, tag, imageDataUrl }: SystemNotification): boolean {
  if (typeof Notification === 'undefined' || Notification.permission !== 'granted') return false
  const picture = imageDataUrl ? { image: imageDataUrl, icon: imageDataUrl } : {}
  new Notification(title, { body, ...(tag && { tag }), ...picture })
  return true
}
