import type { ApiKey, ApiKeyBatchInput, ApiKeyInput } from '../../../core/api/types'
import { translate } from '../../../core/i18n/translate'
import { serverNow } from '../../../core/serverClock'
import { changedFields, type SharedFields } from '../../../shell/kit/data/mergeChanges'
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
import { DAY_MS } from '../keySummaries'
import type { ModelShelfDesk } from '../useModelShelf'

/** What drafts of a changed key are called. */
export const KEY_EDITOR = 'api-key'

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
  /** Whoever asks for one of these again means the same keys, expiry and all. */
  readonly unanswered: readonly AskedKeys[]
}

/** Keys that may be made, although no answer has told of it. */
export interface AskedKeys {
  readonly fingerprint: string
  readonly at: number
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
  unanswered: [],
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

/** For a key that is edited twice at once. Empty lists allow everything, so that two of them cannot be joined. */
export function sharedKeyFields({ groupList, findModel }: ModelShelfDesk): SharedFields<KeyEditForm> {
  const limit = {
    meaning: parseYuanToMicros,
    show: (typed: string) => (typed.trim() ? `¥${typed.trim()}` : translate('不限')),
  }
  return {
    name: { label: '名称' },
    groupId: {
      label: '分组',
      show: id => translate(groupList?.items.find(group => group.id === id)?.name ?? id ?? '跟随账号'),
    },
    dailyLimit: { label: '日限额（元）', ...limit },
    totalLimit: { label: '总限额（元）', ...limit },
    count: { label: '数量' },
    models: {
      label: '限定模型',
      show: ids => ids.map(id => findModel(id)?.displayName ?? id).join(translate('、')) || translate('不限'),
    },
    rpm: { label: '每分钟请求数上限', meaning: parseRpm },
    ips: { label: 'IP 白名单', meaning: parseAllowedIps, show: typed => typed.trim() || translate('不限') },
    expiry: { label: '有效期' },
  }
}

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

/** Puts the request for these keys first: the one that has no answer yet, unless that was made a day ago. */
export function askForKeys(
  unanswered: readonly AskedKeys[],
  fingerprint: string,
  now = serverNow(),
): readonly [AskedKeys, ...AskedKeys[]] {
  const waiting = unanswered.filter(({ at }) => now - at < DAY_MS)
  const known = waiting.find(asked => asked.fingerprint === fingerprint)
  return [known ?? { fingerprint, at: now }, ...waiting.filter(asked => asked !== known)]
}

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

/** What the form changes of the key as it is now: the rest may just have been changed elsewhere. */
export function keyPatch(
  key: ApiKey,
  { expiry, groupId, models }: KeyEditForm,
  { name, daily, total, rpm, ips }: KeyFields,
  groupsVisible: boolean,
  now = serverNow(),
): Partial<ApiKeyInput> {
  // An older backend that keeps no addresses is not asked to.
  const knowsIps = Boolean(key.allowedIps) || ips.length > 0
  const known: Partial<ApiKeyInput> = { ...key, allowedIps: key.allowedIps ?? [] }
  return changedFields(known, {
    name,
    dailyLimitMicrounits: daily,
    totalLimitMicrounits: total,
    allowedModels: [...models],
    rpmLimit: rpm,
    ...(knowsIps && { allowedIps: [...ips] }),
    ...(groupsVisible && { modelGroupId: groupId }),
    ...(expiry !== 'keep' && { expiresAt: expiryFrom(expiry, now) }),
  })
}
