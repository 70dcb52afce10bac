import { deviceStorage } from '../storage/safe'

export const REMEMBERED_ACCOUNT_KEY = 'qc.vnext.account.v2'
export const LEGACY_CREDENTIAL_KEY = 'qc.vnext.cred.v1'

const MAX_ACCOUNT_LENGTH = 320

export interface RememberedAccount {
  readonly account: string
}

/** The account name that the sign-in screen fills in; it also moves over what older versions kept. */
export function loadRememberedAccount(): RememberedAccount | null {
  const legacy = takeLegacyAccount()
  const stored = deviceStorage.getJson(REMEMBERED_ACCOUNT_KEY)
  const account = validAccount(field(stored, 'account'))
  if (account !== null) return { account }
  deviceStorage.remove(REMEMBERED_ACCOUNT_KEY)
  if (legacy === null) return null
  rememberAccount(legacy)
  return { account: legacy }
}

export function rememberAccount(account: string): void {
  const valid = validAccount(account)
  if (valid === null) return
  deviceStorage.remove(LEGACY_CREDENTIAL_KEY)
  deviceStorage.setJson(REMEMBERED_ACCOUNT_KEY, { account: valid } satisfies RememberedAccount)
}

export function forgetRememberedAccount(): void {
  deviceStorage.remove(REMEMBERED_ACCOUNT_KEY)
  deviceStorage.remove(LEGACY_CREDENTIAL_KEY)
}

function takeLegacyAccount(): string | null {
  const encoded = field(deviceStorage.getJson(LEGACY_CREDENTIAL_KEY), 'a')
  deviceStorage.remove(LEGACY_CREDENTIAL_KEY)
  if (typeof encoded !== 'string') return null
  try {
    const bytes = Uint8Array.from(atob(encoded), char => char.charCodeAt(0))
    return validAccount(new TextDecoder('utf-8', { fatal: true }).decode(bytes))
  } catch {
    // Not base64 of a text: there is no account to move over.
    return null
  }
}

function validAccount(value: unknown): string | null {
  if (typeof value !== 'string' || value.length > MAX_ACCOUNT_LENGTH) return null
  return value.trim() || null
}

function field(record: unknown, name: string): unknown {
  return typeof record === 'object' && record !== null ? Reflect.get(record, name) : undefined
}
