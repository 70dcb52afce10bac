import { expect, it } from 'vitest'
import type { AuditEntry } from '../../../core/api/types'
import { summarizeAuditMetadata } from './auditSummary'
import { jsonParts } from './jsonParts'

it.each<[AuditEntry['metadata'], string]>([
  [null, '—'],
  [{}, '—'],
  [{ amountMicrounits: 10_000_000, reason: '补发' }, '金额=¥10.00 · reason=补发'],
  [
    { changes: { name: { from: 'a', to: 'b' }, imagePriceMicrounits: { from: null, to: 1_500_000 } } },
    'name a→b · imagePriceMicrounits 空→¥1.50',
  ],
  [
    { changes: { on: { from: false }, groups: { from: [], to: [{ id: 'x' }] } } },
    'on false→空 · groups []→[{"id":"x"}]',
  ],
  [
    { amountMicrounits: '5', changes: ['a'], count: 2, off: null },
    'amountMicrounits=5 · changes=["a"] · count=2 · off=null',
  ],
  [{ note: 'x'.repeat(155) }, `note=${'x'.repeat(155)}`],
  [{ note: 'x'.repeat(156) }, `note=${'x'.repeat(155)}…`],
])('%o in a line', (metadata, line) => {
  expect(summarizeAuditMetadata(metadata)).toBe(line)
})

it('tells the pieces of all details apart and loses none', () => {
  const json = JSON.stringify(
    { 'a "b": 1': 'null: "x" \\', n: -1.5e-7, yes: true, list: [null, {}] },
    null,
    2,
  )
  const parts = jsonParts(json)
  expect(parts.map(({ text }) => text).join('')).toBe(json)
  expect(parts.filter(({ kind }) => kind !== 'rest').map(({ kind, text }) => `${kind} ${text}`)).toEqual([
    String.raw`name "a \"b\": 1"`,
    String.raw`text "null: \"x\" \\"`,
    'name "n"',
    'value -1.5e-7',
    'name "yes"',
    'value true',
    'name "list"',
    'value null',
  ])
})
