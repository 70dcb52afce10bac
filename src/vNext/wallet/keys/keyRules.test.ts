import { expect, test } from 'vitest'
import { translate } from '../../core/i18n/translate'
import { apiKey } from '../../testing/records/apiKeys'
import { model } from '../../testing/records/models'
import {
  expiryFrom,
  microsToYuanText,
  parseAllowedIps,
  parseKeyCount,
  parseRpm,
  parseYuanToMicros,
} from './keyFields'
import { countApiKeysByStatus, filterApiKeys } from './keyFilters'
import { apiKeyDisplayStatus, isStaleKey } from './keyStates'
import { expirySummary, formatShortDate, formatYuanShort, groupMultiplierText } from './keySummaries'
import { formatKeyExport, toolEndpoint } from './keyTexts'
import { effectiveKeyListView } from './list/keyListView'
import { countShelfModels, groupModelsByVendor, modelsForGroup } from './modelShelf'

const NOW = Date.parse('2026-09-15T10:00:00Z')
const after = (ms: number) => new Date(NOW + ms).toISOString()
const DAY = 86_400_000

test.each([
  ['a disabled key past its time', { status: 'disabled', expiresAt: after(-1) }, 'disabled'],
  ['a key at the very end of its time', { expiresAt: after(0) }, 'expired'],
  ['a millisecond before', { expiresAt: after(1) }, 'active'],
  ['an unreadable time', { expiresAt: 'soon' }, 'active'],
  [
    'a spent key past its time',
    { expiresAt: after(-1), totalLimitMicrounits: 1, spentMicrounits: 2 },
    'expired',
  ],
  ['a limit of nothing', { totalLimitMicrounits: 0, spentMicrounits: 0 }, 'exhausted'],
] as const)('%s shows as it should', (_, vary, state) => {
  expect(apiKeyDisplayStatus(apiKey(vary), NOW)).toBe(state)
})

test('keys are found by their visible ends and by the state shown', () => {
  const keys = [
    apiKey({ id: 'a', prefix: 'qc_ABC' }),
    apiKey({ id: 'b', status: 'disabled' }),
    apiKey({ id: 'c', expiresAt: after(-1) }),
  ]
  const found = (query: string, status: 'all' | 'active' | 'expired') =>
    filterApiKeys(keys, { query, status }, NOW).map(({ id }) => id)
  expect(found('  ', 'all')).toEqual(['a', 'b', 'c'])
  expect(found(' abc', 'all')).toEqual(['a'])
  expect(found('', 'active')).toEqual(['a'])
  expect(found('', 'expired')).toEqual(['c'])
  expect(countApiKeysByStatus(keys, NOW)).toEqual({
    all: 3,
    active: 1,
    disabled: 1,
    expired: 1,
    exhausted: 0,
  })
})

test('a table needs room, whatever was chosen', () => {
  expect([640, 639, null].map(width => effectiveKeyListView('table', width))).toEqual([
    'table',
    'card',
    'card',
  ])
  expect(effectiveKeyListView('card', 2000)).toBe('card')
})

test('time left and time unused', () => {
  expect([0, 1, 7 * DAY, 7 * DAY + 1].map(ms => expirySummary(after(ms), NOW))).toEqual([
    { kind: 'expired' },
    { kind: 'date', daysLeft: 1, warn: true },
    { kind: 'date', daysLeft: 7, warn: true },
    { kind: 'date', daysLeft: 8, warn: false },
  ])
  expect([after(-30 * DAY), after(1 - 30 * DAY), null].map(used => isStaleKey(used, NOW))).toEqual([
    true,
    false,
    false,
  ])
  expect(expiryFrom('7', NOW)).toBe('2026-09-22T10:00:00.000Z')
  expect(expiryFrom('never', NOW)).toBeNull()
  expect(formatShortDate('2026-03-05T12:00:00Z', NOW)).toBe('03-05')
  expect(formatShortDate('2025-03-05T12:00:00Z', NOW)).toBe('2025-03-05')
})

test('short amounts lose no zero that counts', () => {
  const amounts = [100_000_000, 50_000_000, 1_500_000, 10_000, 1_234_567, 1_005_000, 0]
  expect(amounts.map(formatYuanShort)).toEqual(['¥100', '¥50', '¥1.5', '¥0.01', '¥1.23', '¥1.01', '¥0'])
  expect([null, 1_000_000, 800_000, 2_000_000].map(groupMultiplierText)).toEqual([null, null, '×0.8', '×2'])
  expect([null, 50_000_000, 1_500_000].map(microsToYuanText)).toEqual(['', '50', '1.5'])
})

test('form fields tell nothing from 0 and from nonsense', () => {
  const read = (parse: (text: string) => { ok: boolean; value?: unknown }, texts: string[]) =>
    texts.map(text => {
      const parsed = parse(text)
      return parsed.ok ? parsed.value : 'invalid'
    })
  expect(read(parseYuanToMicros, [' ', '0', '0.5', '50.00', '1e1', '-1', 'abc', '0x10', '1e999'])).toEqual([
    ...[null, 0, 500_000, 50_000_000, 10_000_000],
    ...['invalid', 'invalid', 'invalid', 'invalid'],
  ])
  expect(read(parseKeyCount, [' 20 ', '01', '0', '21', '1.0', '+3', ''])).toEqual([
    ...[20, 1],
    ...['invalid', 'invalid', 'invalid', 'invalid', 'invalid'],
  ])
  expect(read(parseRpm, [' ', '90', '0', '1.5', 'x'])).toEqual([60, 90, 'invalid', 'invalid', 'invalid'])
})

test('an allow list is read entry by entry', () => {
  const addresses = (count: number) => Array.from({ length: count }, (_, index) => `10.0.0.${index}`)
  expect(parseAllowedIps(' ')).toEqual({ ok: true, ips: [] })
  expect(parseAllowedIps('FE80::1，fe80::1,\n1.2.3.4\u30001.2.3.4')).toEqual({
    ok: true,
    ips: ['FE80::1', '1.2.3.4'],
  })
  expect(parseAllowedIps(addresses(21).join())).toEqual({ ok: false, invalid: [], tooMany: 21 })
  expect(parseAllowedIps([...addresses(20), 'x'].join())).toEqual({ ok: false, invalid: ['x'] })
})

test('what leaves for other programs', () => {
  expect(
    formatKeyExport([
      { name: 'a\tb\r\nc', secret: 's1' },
      { name: 'd', secret: 's2' },
    ]),
  ).toBe('a b c\ts1\nd\ts2')
  expect(toolEndpoint('codex', 'https://a.b//')).toBe('https://a.b/v1')
  expect(toolEndpoint('claude', 'https://a.b//')).toBe('https://a.b')
})

test('the models that a key can reach', () => {
  const [a, b, c] = ['GPT-5', '自家', 'GPT-6'].map((displayName, index) => model({ displayName }, index))
  if (!a || !b || !c) throw new Error('three models')
  const group = (id: string, isDefault: boolean, models: (typeof a)[]) => ({
    ...{ id, isDefault, models, name: id, description: null, multiplierMicros: 1_000_000, sortOrder: 0 },
  })
  const items = [group('x', true, [a, b]), group('y', false, [b, c])]
  const shelf = (restricted: boolean) => ({ groups: { defaultGroupId: 'x', restricted, items } })
  expect(modelsForGroup(shelf(false), null)).toEqual([a, b])
  expect(modelsForGroup(shelf(true), null)).toEqual([a, b, c])
  expect(modelsForGroup(shelf(true), 'y')).toEqual([b, c])
  expect(modelsForGroup(shelf(true), 'gone')).toEqual([])
  expect(modelsForGroup({ flat: [c] }, 'gone')).toEqual([c])
  expect(countShelfModels(shelf(false))).toBe(3)
  expect(groupModelsByVendor([a, b, c]).map(({ name, models }) => [translate(name), models.length])).toEqual([
    ['栖川', 1],
    ['GPT', 2],
  ])
})
