import { acceptsLocalData } from '../../../core/storage/caches'
import { accountDataKey } from '../../../core/storage/keys'
import { deviceStorage } from '../../../core/storage/safe'

const REMEMBERED = 100

// For devices that store nothing.
const unstored = new Map<string, readonly string[]>()

const storageKeyOf = (userId: string) => accountDataKey(userId, 'redeemedCodes')

/**
 * The codes that a user redeemed on this device, however that was done: the shop does not know, and goes on
 * listing them.
 */
export function redeemedCodes(userId: string): readonly string[] {
  const stored = deviceStorage.getJson(storageKeyOf(userId))
  const codes: readonly unknown[] = Array.isArray(stored) ? stored : (unstored.get(userId) ?? [])
  return codes.filter(code => typeof code === 'string')
}

export function rememberRedeemed(userId: string, code: string): void {
  // The answer may come after its user has signed out.
  if (!acceptsLocalData(userId)) return
  const codes = [code, ...redeemedCodes(userId)].slice(0, REMEMBERED)
  if (!deviceStorage.setJson(storageKeyOf(userId), codes)) unstored.set(userId, codes)
}
