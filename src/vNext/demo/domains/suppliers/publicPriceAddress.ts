/*
 * Decides which address a site's prices may be requested from, and throws if the one given does
 * not qualify. An address typed in takes precedence over the one built from the base URL, but both
 * go through the same checks.
 */
import type { SupplierSite } from '../../../core/api/types'
import { refusal } from '../../engine/errors'
import { supplierInputError } from './amounts'

const PRICE_PATH = '/api/pricing'
/**
 * Of the 172 range only 172.16 to 172.31 match, so 172.32 does not.
 */
const PRIVATE_HOST =
  /^(localhost|\[::1\]|(127|10)(\.\d+){3}|(192\.168|169\.254|172\.(1[6-9]|2\d|3[01]))(\.\d+){2})$/

const withoutEndSlashes = (text: string) => text.replace(/\/+$/, '')

function parseAddress(text: string, message: string): URL {
  if (!URL.canParse(text)) throw supplierInputError(message)
  return new URL(text)
}

/** Where a site publishes its prices. Only that one address on the site's own origin may be asked. */
export function publicPriceAddress({ baseUrl }: SupplierSite, given: string | undefined): string {
  const ownAddress = baseUrl ? withoutEndSlashes(baseUrl) + PRICE_PATH : ''
  const text = given?.trim() || ownAddress
  if (text === '') throw supplierInputError('站点未配置 Base URL，请填写公开价格 URL')
  const address = parseAddress(text, '公开价格 URL 不合法')
  // The base URL is needed even when an address was given, as there is otherwise no origin to
  // compare it with.
  const base = parseAddress(baseUrl ?? '', '站点 Base URL 不合法')

  const isAllowed =
    address.protocol === 'https:' &&
    address.origin === base.origin &&
    withoutEndSlashes(address.pathname) === PRICE_PATH &&
    [address.username, address.password, address.hash].every(part => part === '') &&
    !PRIVATE_HOST.test(address.hostname)
  if (!isAllowed) throw refusal(400, 'BLOCKED_URL', '只允许访问公开 HTTPS 地址')
  return address.href
}
