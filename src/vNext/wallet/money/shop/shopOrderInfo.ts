import { recordOf } from '../../../core/isRecord'

/** What the shop says about an order. */
export type ShopOrderInfo =
  | { readonly kind: 'paid'; readonly cards: readonly string[] }
  | { readonly kind: 'pending' | 'closed' | 'unknown' }

const SUCCESS = 1
const PAID = 1
const CLOSED = 2

/** Reads the shop's own answer, which is outside input; what it does not say clearly is not known. */
export function parseShopOrderInfo(text: string): ShopOrderInfo {
  const { code, data } = recordOf(parseJson(text))
  if (code !== SUCCESS || !data) return { kind: 'unknown' }
  const { status, response } = recordOf(data)
  if (status === CLOSED) return { kind: 'closed' }
  if (status !== PAID) return { kind: 'pending' }
  const { cards } = recordOf(response)
  const codes = Array.isArray(cards)
    ? cards.filter(card => typeof card === 'string' && card.trim() !== '')
    : []
  return codes.length > 0 ? { kind: 'paid', cards: codes } : { kind: 'pending' }
}

function parseJson(text: string): unknown {
  try {
    return JSON.parse(text)
  } catch {
    // An error page of the shop, or of something on the way to it.
    return null
  }
}
