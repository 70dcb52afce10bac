import type { ApiKey, ApiKeyBatchInput, ApiKeyInput } from '../../../core/api/types'
import { serverNow } from '../../../core/serverClock'
import {
  type AllowedIpsFault,
  DEFAULT_RPM,
  expiryFrom,
  formatAllowedIps,
  type KeyExpiryChoice,
  type KeyExpiryEditChoice,
  microsToYuanText,
  parseAllowedIps,
  parseKeyCount,
  parseRpm,
  parseYuanToMicros,
} from '../keyFields'

/** What stands in the fields, as it was typed. */
export interface KeyForm {
  readonly name: string
  /** Null follows the account. */
  readonly groupId: string | null
  readonly dailyLimit: string
  readonly totalLimit: string
  readonly count: string
  /** In the order of choosing; empty allows every model. */
  readonly models: readonly string[]
  readonly rpm: string
  readonly ips: string
}

export interface NewKeyForm extends KeyForm {
  readonly expiry: KeyExpiryChoice
}

export interface KeyEditForm extends KeyForm {
  readonly expiry: KeyExpiryEditChoice
}

export const NEW_KEY_FORM: NewKeyForm = {
  name: '',
  groupId: null,
  dailyLimit: '50',
  totalLimit: '',
  expiry: '90',
  count: '1',
  models: [],
  rpm: String(DEFAULT_RPM),
  ips: '',
}

export const formOfKey = (key: ApiKey): KeyEditForm => ({
  name: key.name,
  groupId: key.modelGroup?.available ? key.modelGroup.id : null,
  dailyLimit: microsToYuanText(key.dailyLimitMicrounits),
  totalLimit: microsToYuanText(key.totalLimitMicrounits),
  expiry: 'keep',
  count: '1',
  models: key.allowedModels ?? [],
  rpm: String(key.rpmLimit ?? DEFAULT_RPM),
  ips: formatAllowedIps(key.allowedIps),
})

/** What keeps the form from being sent: text keys, and the entries that were not understood. */
export interface KeyFormFault {
  readonly name?: string
  readonly limits?: string
  readonly count?: string
  readonly rpm?: string
  readonly ips?: AllowedIpsFault
}

/** The fields as the backend takes them. */
export interface KeyFields {
  readonly name: string
  readonly daily: number | null
  readonly total: number | null
  readonly count: number
  readonly rpm: number
  readonly ips: readonly string[]
}

export type KeyFormReading =
  | { readonly fields: KeyFields; readonly fault?: undefined }
  | { readonly fields?: undefined; readonly fault: KeyFormFault }

/** Stops at the first field that cannot be read, from top to bottom. */
export function readKeyForm(form: KeyForm, nameMissing: string): KeyFormReading {
  const name = form.name.trim()
  if (name === '') return { fault: { name: nameMissing } }
  const daily = parseYuanToMicros(form.dailyLimit)
  const total = parseYuanToMicros(form.totalLimit)
  if (!daily.ok || !total.ok) return { fault: { limits: '限额请填非负数字（单位元），留空表示不限' } }
  const count = parseKeyCount(form.count)
  if (!count.ok) return { fault: { count: '数量请填 1–20 的整数' } }
  const rpm = parseRpm(form.rpm)
  if (!rpm.ok) return { fault: { rpm: '每分钟请求数请填正整数' } }
  const ips = parseAllowedIps(form.ips)
  if (!ips.ok) return { fault: { ips } }
  return {
    fields: {
      name,
      daily: daily.value,
      total: total.value,
      count: count.value,
      rpm: rpm.value,
      ips: ips.ips,
    },
  }
}

/** The same text for forms that ask for the same keys, however the figures are written. */
export const newKeyFingerprint = (form: NewKeyForm, fields: KeyFields): string =>
  JSON.stringify([
    ...[fields.name, fields.daily, fields.total, form.expiry, form.groupId],
    ...[fields.count, form.models, fields.rpm, fields.ips],
  ])

export function newKeyInput(
  { expiry, groupId, models }: NewKeyForm,
  { name, daily, total, count, rpm, ips }: KeyFields,
  now = serverNow(),
): ApiKeyBatchInput {
  const expiresAt = expiryFrom(expiry, now)
  return {
    name,
    ...(daily !== null && { dailyLimitMicrounits: daily }),
    ...(total !== null && { totalLimitMicrounits: total }),
    ...(expiresAt !== null && { expiresAt }),
    ...(groupId !== null && { modelGroupId: groupId }),
    ...(models.length > 0 && { allowedModels: [...models] }),
    ...(rpm !== DEFAULT_RPM && { rpmLimit: rpm }),
    ...(ips.length > 0 && { allowedIps: [...ips] }),
    count,
  }
}

export function keyPatch(
  key: ApiKey,
  { expiry, groupId, models }: KeyEditForm,
  { name, daily, total, rpm, ips }: KeyFields,
  groupsVisible: boolean,
  now = serverNow(),
): Partial<ApiKeyInput> {
  // An older backend that keeps no addresses is not asked to.
  const knowsIps = Boolean(key.allowedIps) || ips.length > 0
  return {
    name,
    dailyLimitMicrounits: daily,
    totalLimitMicrounits: total,
    allowedModels: [...models],
    rpmLimit: rpm,
    ...(knowsIps && { allowedIps: [...ips] }),
    ...(groupsVisible && { modelGroupId: groupId }),
    ...(expiry !== 'keep' && { expiresAt: expiryFrom(expiry, now) }),
  }
}
