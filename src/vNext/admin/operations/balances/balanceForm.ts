import type {
  UpstreamBalance,
  UpstreamBalanceCurrency,
  UpstreamBalanceInput,
  UpstreamBalanceKind,
} from '../../../core/api/types'
import { isRelayKind } from './balanceKinds'

export interface UpstreamBalanceForm {
  /** Null for a new source. */
  readonly id: string | null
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
  id: null,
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
  id: source.id,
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

interface BalanceNumbers {
  readonly amountMicrounits: number | null
  readonly cnyPerUnitMicrounits: number | null
  readonly quotaPerUnit: number | null
}

/** What is sent for a form: for a known source without what it has already, and without a key left empty. */
export function buildUpstreamBalancePayload(
  form: UpstreamBalanceForm,
  { amountMicrounits, cnyPerUnitMicrounits, quotaPerUnit }: BalanceNumbers,
  previous: UpstreamBalance | null,
): UpstreamBalanceInput {
  const isRelay = isRelayKind(form.kind)
  const baseUrl = isRelay ? form.baseUrl.trim() || null : null
  const isNew = <T>(value: T | null, known: T | null | undefined) => !previous || value !== (known ?? null)
  const hasCredential = form.credential.trim() !== ''
  return {
    name: form.name.trim(),
    kind: form.kind,
    ...(isNew(baseUrl, previous?.baseUrl) && { baseUrl }),
    // Null would take the stored key away.
    ...((hasCredential || form.id === null) && { credential: hasCredential ? form.credential : null }),
    amountMicrounits,
    currency: isRelay ? 'UNIT' : form.currency,
    ...(isNew(cnyPerUnitMicrounits, previous?.cnyPerUnitMicrounits) && { cnyPerUnitMicrounits }),
    ...(isNew(quotaPerUnit, previous?.quotaPerUnit) && { quotaPerUnit }),
    note: form.note.trim() || null,
  }
}

interface BalanceFault {
  /** A text key. */
  readonly fault: string
  readonly field: keyof UpstreamBalanceForm
}

/** The form as it is sent, or the first thing that is wrong with it. */
export function checkBalanceForm(
  form: UpstreamBalanceForm,
  previous: UpstreamBalance | null,
): { readonly payload: UpstreamBalanceInput } | BalanceFault {
  if (form.name.trim() === '') return { fault: '请填名称', field: 'name' }
  const amountMicrounits = parseUpstreamAmount(form.amount)
  if (amountMicrounits === undefined) {
    return { fault: '金额请填数字（按所选单位），留空表示未知', field: 'amount' }
  }
  const cnyPerUnitMicrounits = parsePositiveScaled(form.cnyPerUnit, MICROS)
  const quotaPerUnit = parsePositiveScaled(form.quotaPerUnit, 1)
  if (cnyPerUnitMicrounits === undefined || quotaPerUnit === undefined) {
    const field = cnyPerUnitMicrounits === undefined ? 'cnyPerUnit' : 'quotaPerUnit'
    return { fault: '充值价和额度换算请填正数；不清楚请留空', field }
  }
  const numbers = { amountMicrounits, cnyPerUnitMicrounits, quotaPerUnit }
  return { payload: buildUpstreamBalancePayload(form, numbers, previous) }
}
