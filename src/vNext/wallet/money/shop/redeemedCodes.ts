import { accountDataKey } from '../../../core/storage/keys'
import { deviceStorage } from '../../../core/storage/safe'

/** Which codes of the shop order in hand were redeemed: the shop does not know, and the app may be closed. */
export interface RedeemedCodes {
  of(tradeNo: string): readonly string[]
  add(tradeNo: string, code: string): void
}

export function redeemedCodesOf(userId: string): RedeemedCodes {
  const storageKey = accountDataKey(userId, 'codeShop.redeemed')
  // There is one order at a time. Kept here too, for devices that store nothing.
  let held: { readonly tradeNo: string; readonly codes: readonly string[] } = read(storageKey)
  const of = (tradeNo: string) => (held.tradeNo === tradeNo ? held.codes : [])
  return {
    of,
    add: (tradeNo, code) => {
      held = { tradeNo, codes: [...of(tradeNo), code] }
      deviceStorage.setJson(storageKey, held)
    },
  }
}

function read(storageKey: string) {
  const stored = deviceStorage.getJson(storageKey)
  const { tradeNo, codes }: { tradeNo?: unknown; codes?: unknown } = Object(stored)
  return {
    tradeNo: typeof tradeNo === 'string' ? tradeNo : '',
    codes: Array.isArray(codes) ? codes.filter(code => typeof code === 'string') : [],
  }
}
