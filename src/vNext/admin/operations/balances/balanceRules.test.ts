import { expect, it } from 'vitest'
import { upstreamBalance } from '../../../testing/records/wallet'
import { balanceFormOf, checkBalanceForm, EMPTY_UPSTREAM_BALANCE_FORM } from './balanceForm'
import { upstreamBalanceScope } from './balanceScope'
import { formatUpstreamAmount } from './upstreamAmount'

const NOW = Date.parse('2026-09-15T10:00:00+08:00')
const hoursAgo = (hours: number) => new Date(NOW - hours * 3_600_000).toISOString()

it.each([
  ['read 23 hours ago', { lastSuccessAt: hoursAgo(23) }, 'account', false],
  ['read 25 hours ago', { lastSuccessAt: hoursAgo(25) }, 'account', true],
  ['refused since', { lastSuccessAt: hoursAgo(1), lastError: '401' }, 'account', true],
  ['old by the backend’s word', { lastSuccessAt: hoursAgo(1), stale: true }, 'account', true],
  ['never read', { kind: 'manual', lastSuccessAt: null }, 'manual', true],
  ['read at no real time', { kind: 'openai-dashboard', lastSuccessAt: 'soon' }, 'key_quota', true],
  ['without an amount', { amountMicrounits: null, lastSuccessAt: null }, 'account', false],
] as const)('a source %s', (_, vary, scope, hasOldValue) => {
  expect(upstreamBalanceScope(upstreamBalance(vary), NOW)).toMatchObject({ scope, hasOldValue })
})

it.each([
  [412_350_000, 'USD', '$412.35'],
  [412_350_000, 'UNIT', '412.35 站内单位'],
  [-1_234_567_890, 'CNY', '-¥1,234.5679'],
  [null, 'UNIT', '未知'],
] as const)('%s in %s reads %s', (amount, currency, text) => {
  expect(formatUpstreamAmount(amount, currency)).toBe(text)
})

const known = upstreamBalance({ id: 'a', name: '甲站', cnyPerUnitMicrounits: 250_000 })

it('a known source is sent without what it has, and keeps its key unless one is typed', () => {
  const form = balanceFormOf(known)
  expect(checkBalanceForm({ ...form, credential: '  ', currency: 'USD', note: '月结' }, known)).toEqual({
    input: { note: '月结' },
  })
  expect(checkBalanceForm(form, known).input).not.toHaveProperty('credential')
  // Stations have units of their own.
  expect(checkBalanceForm(form, { ...known, currency: 'USD' }).input).toEqual({ currency: 'UNIT' })
  const change = { baseUrl: ' ', credential: 'sk-1 ', amount: '-3', cnyPerUnit: '', quotaPerUnit: '0.5' }
  expect(checkBalanceForm({ ...form, ...change }, known)).toEqual({
    input: {
      baseUrl: null,
      credential: 'sk-1 ',
      amountMicrounits: -3_000_000,
      cnyPerUnitMicrounits: null,
      quotaPerUnit: 0.5,
    },
  })
})

it('a new source is sent whole', () => {
  const form = { ...EMPTY_UPSTREAM_BALANCE_FORM, name: ' 丙站 ', kind: 'manual', currency: 'CNY' } as const
  expect(checkBalanceForm({ ...form, baseUrl: 'https://left.example' }, null)).toEqual({
    input: {
      name: '丙站',
      kind: 'manual',
      baseUrl: null,
      credential: null,
      amountMicrounits: null,
      currency: 'CNY',
      cnyPerUnitMicrounits: null,
      quotaPerUnit: null,
      note: null,
    },
  })
})

it.each([
  [{ name: ' ', amount: 'x' }, 'name'],
  [{ amount: '12 元', cnyPerUnit: '0' }, 'amount'],
  [{ amount: 'Infinity' }, 'amount'],
  [{ cnyPerUnit: '0' }, 'cnyPerUnit'],
  [{ cnyPerUnit: '9999999999' }, 'cnyPerUnit'],
  [{ quotaPerUnit: '-1' }, 'quotaPerUnit'],
])('%j is refused', (change, field) => {
  expect(checkBalanceForm({ ...balanceFormOf(known), ...change }, known)).toMatchObject({ field })
})
