import type { CheckinConfig, CheckinConfigInput } from '../../../core/api/types'
import { translate } from '../../../core/i18n/translate'
import type { SharedFields } from '../../../shell/kit/data/mergeChanges'
import { dropTrailingZeros, fixed, MICROUNITS_PER_YUAN } from '../../../shell/kit/format'
import type { Checked } from '../../shared/useCheckedEditor'

/** The policy as it is typed. */
export interface CheckinForm {
  readonly enabled: boolean
  readonly daily: string
  readonly budget: string
  readonly multiplier: string
  readonly ipCap: string
}

export const microToYuanText = (microunits: number): string =>
  dropTrailingZeros(fixed(microunits / MICROUNITS_PER_YUAN, 6))

/** Yuan with up to six decimals as micro-units; the digits on one side of the point may be missing. */
export function parseYuanToMicro(text: string, max: number): number | null {
  const [, whole = '', decimals = ''] = /^(\d*)(?:\.(\d{0,6}))?$/.exec(text.trim()) ?? []
  if (whole === '' && decimals === '') return null
  const microunits = Number(whole) * MICROUNITS_PER_YUAN + Number(decimals.padEnd(6, '0'))
  return Number.isSafeInteger(microunits) && microunits <= max ? microunits : null
}

export function parseIntInRange(text: string, min: number, max: number): number | null {
  const value = /^\d+$/.test(text.trim()) ? Number(text) : Number.NaN
  return value >= min && value <= max ? value : null
}

/** The fields that are typed, in the order in which they are checked; all texts are keys. */
export const CHECKIN_FIELDS = {
  daily: {
    value: 'dailyMicrounits',
    label: '每日赠送（元）',
    hint: '老板 09-07 定 0.05；上限 5',
    inputMode: 'decimal',
    parse: (text: string) => parseYuanToMicro(text, 5_000_000),
    fault: '每日赠送需为 0–5 元，最多 6 位小数',
  },
  budget: {
    value: 'budgetMonthlyMicrounits',
    label: '月预算（元，0=不限）',
    hint: '本月发满即停，审计留痕',
    inputMode: 'decimal',
    parse: (text: string) => parseYuanToMicro(text, 100_000_000_000),
    fault: '月预算需为 0–100000 元，最多 6 位小数',
  },
  multiplier: {
    value: 'day7Multiplier',
    label: '第 7 天倍数',
    hint: '连续第 7 天按倍数发，之后从 1 重数；1–10',
    inputMode: 'numeric',
    parse: (text: string) => parseIntInRange(text, 1, 10),
    fault: '第 7 天倍数要填 1–10 的整数',
  },
  ipCap: {
    value: 'perIpDailyCap',
    label: '同 IP 每日份数（0=不限）',
    hint: '校园/公司同一出口：超出的人当天领不到',
    inputMode: 'numeric',
    parse: (text: string) => parseIntInRange(text, 0, 1000),
    fault: '同 IP 份数要填 0–1000 的整数',
  },
} as const

export type CheckinField = keyof typeof CHECKIN_FIELDS

export const CHECKIN_FIELD_NAMES = [
  'daily',
  'budget',
  'multiplier',
  'ipCap',
] as const satisfies readonly CheckinField[]

// Texts are compared: 0.050 over 0.05 was typed.
export const POLICY_FIELDS: SharedFields<CheckinForm> = {
  enabled: { label: '开放签到', show: isOpen => translate(isOpen ? '已开启' : '已关闭') },
  ...CHECKIN_FIELDS,
}

export const checkinConfigToForm = (config: CheckinConfig): CheckinForm => ({
  enabled: config.enabled,
  daily: microToYuanText(config.dailyMicrounits),
  budget: microToYuanText(config.budgetMonthlyMicrounits),
  multiplier: String(config.day7Multiplier),
  ipCap: String(config.perIpDailyCap),
})

export type CheckinPolicy = Required<Omit<CheckinConfigInput, 'expectedRevision'>>

/** The policy that the form describes, or the first thing that is wrong with it. */
export function checkCheckinForm(form: CheckinForm): Checked<CheckinPolicy, CheckinForm> {
  const policy = {
    enabled: form.enabled,
    dailyMicrounits: 0,
    budgetMonthlyMicrounits: 0,
    day7Multiplier: 0,
    perIpDailyCap: 0,
  }
  for (const field of CHECKIN_FIELD_NAMES) {
    const { parse, value, fault } = CHECKIN_FIELDS[field]
    const number = parse(form[field])
    if (number === null) return { fault, field }
    policy[value] = number
  }
  return { input: policy }
}

/** What is no longer as the backend has it. */
export function policyChanges(policy: CheckinPolicy, server: CheckinConfig): Partial<CheckinPolicy> {
  const isChanged = (name: string, value: unknown) => value !== server[name as keyof CheckinPolicy]
  return Object.fromEntries(Object.entries(policy).filter(([name, value]) => isChanged(name, value)))
}
