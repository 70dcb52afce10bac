import { BUILD_SETTINGS } from '../../core/settings'
import { payBrowserPlugin } from './payBrowser'

/** The outside shop's page with this product's recharge codes; empty where a deployment has none. */
export const CODE_SHOP_URL: string = BUILD_SETTINGS.codeShopUrl

export interface NativePendingOrder {
  readonly tradeNo: string
  readonly origin: string
}

/** The order that the user placed in the code shop, as the phone shell remembers it. */
export async function readNativePendingOrder(): Promise<NativePendingOrder | null> {
  try {
    const { tradeNo, origin } = (await payBrowserPlugin()?.pendingOrder?.()) ?? {}
    return tradeNo && origin ? { tradeNo, origin } : null
  } catch {
    // A shell that cannot say has no order to pick up.
    return null
  }
}

/** The shop's answer about that order; rejects when the shop could not be asked. */
export async function fetchNativePendingOrderInfo(): Promise<string | null> {
  return (await payBrowserPlugin()?.fetchPendingOrderInfo?.())?.body ?? null
}

export async function clearNativePendingOrder(): Promise<void> {
  try {
    await payBrowserPlugin()?.clearPendingOrder?.()
  } catch {
    // The notice comes back at the next visit and can be dismissed again.
  }
}
