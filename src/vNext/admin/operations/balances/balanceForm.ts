import type {
  UpstreamBalance,
  UpstreamBalanceCurrency,
  UpstreamBalanceInput,
  UpstreamBalanceKind,
} from '../../../core/api/types'
import { translate } from '../../../core/i18n/translate'
import { changedFields, type SharedFields } from '../../../shell/kit/data/mergeChanges'
import type { Checked } from '../../shared/useCheckedEditor'
import { findBalanceKind, isRelayKind } from './balanceKinds'

export interface UpstreamBalanceForm {
  readonly name: string
  readonly kind: UpstreamBalanceKind
  readonly baseUrl: string
  readonly credential: string
  readonly amount: string
  readonly currency: UpstreamBalanceCurrency
  readonly cnyPerUnit: string
  readonly quotaPerUnit: string
  readonly note: string
}

export const EMPTY_UPSTREAM_BALANCE_FORM: UpstreamBalanceForm = {
  name: '',
  kind: 'newapi-account',
  baseUrl: '',
  credential: '',
  amount: '',
  currency: 'UNIT',
  cnyPerUnit: '',
  quotaPerUnit: '',
  note: '',
}

const MICROS = 1_000_000

const numberText = (value: number | null | undefined, scale: number): string =>
  value == null ? '' : String(value / scale)

export const balanceFormOf = (source: UpstreamBalance): UpstreamBalanceForm => ({
  name: source.name,
  kind: source.kind,
  baseUrl: source.baseUrl ?? '',
  // The stored one never comes back.
  credential: '',
  amount: numberText(source.amountMicrounits, MICROS),
  currency: source.currency,
  cnyPerUnit: numberText(source.cnyPerUnitMicrounits, MICROS),
  quotaPerUnit: numberText(source.quotaPerUnit, 1),
  note: source.note ?? '',
})

/** Null for an open amount, undefined for what is no number. */
export function parseUpstreamAmount(text: string): number | null | undefined {
  if (text.trim() === '') return null
  const amount = Math.round(Number(text) * MICROS)
  return Number.isFinite(amount) ? amount : undefined
}

/** Null for nothing, undefined for what is no positive number. Only scaled values are whole. */
export function parsePositiveScaled(text: string, scale: number): number | null | undefined {
  if (text.trim() === '') return null
  const value = scale === 1 ? Number(text) : Math.round(Number(text) * scale)
  return value > 0 && value <= Number.MAX_SAFE_INTEGER ? value : undefined
}

/** The labels are text keys. */
export const CURRENCIES = [
  { value: 'CNY', label: '¥' },
  { value: 'USD', label: '$' },
  { value: 'UNIT', label: '站内' },
] as const satisfies readonly { value: UpstreamBalanceCurrency; label: string }[]

const meaning = (text: string) => parseUpstreamAmount(text) ?? text.trim()

export const BALANCE_FIELDS: SharedFields<UpstreamBalanceForm> = {
  name: { label: '名称' },
  kind: { label: '类型', show: kind => translate(findBalanceKind(kind)?.label ?? kind) },
  baseUrl: { label: '接入地址' },
  credential: { label: 'wcon.apiKeyField' },
  amount: { label: '余额', meaning },
  currency: {
    label: '币种',
    show: currency => translate(CURRENCIES.find(({ value }) => value === currency)?.label ?? currency),
  },
  cnyPerUnit: { label: '每1单位实际充值价（人民币，可空）', meaning },
  quotaPerUnit: { label: '每1站内单位对应quota数（可空）', meaning },
  note: { label: '备注（可空）' },
}

const numbersOf = ({ amount, cnyPerUnit, quotaPerUnit }: UpstreamBalanceForm) => ({
  amountMicrounits: parseUpstreamAmount(amount),
  cnyPerUnitMicrounits: parsePositiveScaled(cnyPerUnit, MICROS),
  quotaPerUnit: parsePositiveScaled(quotaPerUnit, 1),
})

function inputOf(form: UpstreamBalanceForm): UpstreamBalanceInput {
  const isRelay = isRelayKind(form.kind)
  return {
    name: form.name.trim(),
    kind: form.kind,
    baseUrl: (isRelay && form.baseUrl.trim()) || null,
    ...(form.credential.trim() && { credential: form.credential }),
    currency: isRelay ? 'UNIT' : form.currency,
    note: form.note.trim() || null,
    ...numbersOf(form),
  }
}

/** What is sent for a form: for a known source only what has changed, so that its key stays unless one is typed. */
export function buildUpstreamBalancePayload(
  form: UpstreamBalanceForm,
  previous: UpstreamBalance | null,
): UpstreamBalanceInput {
  const input = inputOf(form)
  if (!previous) return { credential: null, ...input }
  // A station counts in its own units, also where another currency was stored.
  return changedFields({ ...inputOf(balanceFormOf(previous)), currency: previous.currency }, input)
}

/** The form as it is sent, or the first thing that is wrong with it. */
export function checkBalanceForm(
  form: UpstreamBalanceForm,
  previous: UpstreamBalance | null,
): Checked<UpstreamBalanceInput, UpstreamBalanceForm> {
  if (form.name.trim() === '') return { fault: '请填名称', field: 'name' }
  const { amountMicrounits, cnyPerUnitMicrounits, quotaPerUnit } = numbersOf(form)
  if (amountMicrounits === undefined) {
    return { fault: '金额请填数字（按所选单位），留空表示未知', field: 'amount' }
  }
  if (cnyPerUnitMicrounits === undefined || quotaPerUnit === undefined) {
    const field = cnyPerUnitMicrounits === undefined ? 'cnyPerUnit' : 'quotaPerUnit'
    return { fault: '充值价和额度换算请填正数；不清楚请留空', field }
  }
  return { input: buildUpstreamBalancePayload(form, previous) }
}
