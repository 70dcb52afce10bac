import {
  clearNativePendingOrder,
  fetchNativePendingOrderInfo,
  readNativePendingOrder,
} from '../../recharge/codeShop'
import { normaliseCode } from '../balance/redeemCode'
import { parseShopOrderInfo, type ShopOrderInfo } from './shopOrderInfo'

interface ShopOrder {
  readonly tradeNo: string
  readonly origin: string
}

/** An order of the code shop, as far as it has come. */
export type ShopPickup =
  | ({ readonly phase: 'waiting' } & ShopOrder)
  /** The codes that are still to be redeemed. */
  | ({ readonly phase: 'ready'; readonly cards: readonly string[] } & ShopOrder)

/** Asks the shell and the shop how the order stands; null when there is nothing to pick up. */
export async function checkShopOrder(
  onScreen: { readonly current: ShopPickup | null },
  redeemed: () => readonly string[],
): Promise<ShopPickup | null> {
  const order = await readNativePendingOrder()
  if (!order) return null
  const info = await askShop()
  // Only now: while the shop was asked, codes may have been redeemed or dismissed.
  const shown = onScreen.current
  // The shell remembers the latest order alone: the codes of an earlier one are nowhere but here.
  const known = [
    ...(shown?.phase === 'ready' ? shown.cards : []),
    ...(info.kind === 'paid' ? info.cards : []),
  ]
  const cards = unredeemed(known, redeemed())
  if (info.kind === 'paid' && cards.length > 0) return { phase: 'ready', ...order, cards }
  const isEarlier = cards.length > 0 && shown?.tradeNo !== order.tradeNo
  if (info.kind === 'paid' || (info.kind === 'closed' && !isEarlier)) {
    await clearNativePendingOrder()
    return null
  }
  if (shown?.phase !== 'ready') return { phase: 'waiting', ...order }
  return cards.length > 0 ? { ...shown, cards } : null
}

/** Not another one that the user has placed since. */
export async function forgetShopOrder({ tradeNo }: ShopPickup): Promise<void> {
  if ((await readNativePendingOrder())?.tradeNo === tradeNo) await clearNativePendingOrder()
}

async function askShop(): Promise<ShopOrderInfo> {
  try {
    return parseShopOrderInfo((await fetchNativePendingOrderInfo()) ?? '')
  } catch {
    // The card offers to ask again.
    return { kind: 'unknown' }
  }
}

/** The shop goes on listing codes that were redeemed; the first of them would stop all others. */
function unredeemed(cards: readonly string[], redeemed: readonly string[]): readonly string[] {
  const known = new Set(redeemed)
  return cards.filter(card => {
    const code = normaliseCode(card)
    if (known.has(code)) return false
    known.add(code)
    return true
  })
}
