/** How many entries the allow list of a developer key may have. */
export const MAX_ALLOWED_IPS = 20

const DOTTED_TAIL = /:(\d{1,3}(?:\.\d{1,3}){3})$/

export function isIpv4(text: string): boolean {
  const parts = text.split('.')
  return parts.length === 4 && parts.every(part => /^(0|[1-9]\d{0,2})$/.test(part) && Number(part) <= 255)
}

export function isIpv6(text: string): boolean {
  const tail = DOTTED_TAIL.exec(text)?.[1]
  if (tail !== undefined && !isIpv4(tail)) return false
  const plain = tail === undefined ? text : `${text.slice(0, -tail.length)}0:0`
  const sides = plain.split('::')
  const groups = sides.flatMap(side => (side === '' ? [] : side.split(':')))
  if (!groups.every(group => /^[\da-f]{1,4}$/i.test(group))) return false
  return sides.length === 1 ? groups.length === 8 : sides.length === 2 && groups.length <= 7
}

/** One entry of a key's allow list: an address, or a range written "address/prefix". */
export function isIpOrCidr(entry: string): boolean {
  if (entry.includes('%')) return false
  const slash = entry.indexOf('/')
  const address = slash < 0 ? entry : entry.slice(0, slash)
  const v4 = isIpv4(address)
  if (!v4 && !isIpv6(address)) return false
  if (slash < 0) return true
  const prefix = entry.slice(slash + 1)
  if (!/^[1-9]\d{0,2}$/.test(prefix)) return false
  if (v4) return Number(prefix) <= 32
  return Number(prefix) <= 128 && (!address.includes('.') || Number(prefix) > 96)
}
