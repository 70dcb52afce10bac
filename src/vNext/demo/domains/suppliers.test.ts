/*
 * Covers supplier sites through the mock admin API: importing price lists, and editing sites,
 * top-up plans, groups and model mappings. An import takes a preview and then a commit with its
 * id, which `importPrices` does in one step; tests of the steps themselves call the API directly.
 * Expectations look at the answers and also at `state`, which the API shares with the test. Keys
 * differ between attempts, because a repeated key could bring back an earlier answer instead of
 * running the change again.
 */
import { expect, test } from 'vitest'
import type { SupplierImportInput } from '../../core/api/types'
import { createStillClock } from '../engine/clock'
import { createMockQichuanApi } from '../index'
import { createDemoState } from '../state/create'
import { isAbnormalPriceChange, supplierPricesHash } from './suppliers/priceRows'

const XINGHE = 'supplier-site-xinghe'
const BEIDOU = 'supplier-site-beidou'
const CANGHAI = 'supplier-site-canghai'

function open() {
  const clock = createStillClock()
  const state = createDemoState(clock.now())
  const { admin } = createMockQichuanApi({ clock, state })
  // Gives each import its own key, so importing the same list twice really runs twice.
  let keys = 0
  const importPrices = async (siteId: string, input: SupplierImportInput) => {
    const { previewId } = await admin.previewSupplierPriceImport(siteId, input)
    return admin.commitSupplierPriceImport(siteId, { previewId }, `import-${++keys}`)
  }
  // Looks the site up again on every call, so it shows the state after the latest change.
  const site = (siteId: string) => state.supplierSites.find(({ id }) => id === siteId)
  return { clock, state, admin, importPrices, site }
}

type Admin = ReturnType<typeof open>['admin']

/**
 * Rows start from a valid model and group, and a test overrides what it cares about. Called
 * without rows it gives an empty array, which is one of the refused inputs.
 */
const json = (...rows: object[]) => ({
  sourceType: 'manual_json' as const,
  content: JSON.stringify(
    rows.map(row => ({ externalModelId: 'glm-5.2', siteGroupExternalId: 'default', ...row })),
  ),
})
/**
 * Lines end in CRLF, so the reader has to cope with the carriage returns.
 */
const csv = (...lines: string[]) => ({ sourceType: 'manual_csv' as const, content: lines.join('\r\n') })
/**
 * Without an address the `url` property is left out altogether, and the site's own address has to
 * serve.
 */
const published = (url?: string) => ({ sourceType: 'new_api_public' as const, ...(url && { url }) })

test('ratios become prices, and quoted fields stay whole', async () => {
  const { admin } = open()
  // The data line is one field shorter than the header, so `perUnitType` is null. Its first field
  // contains a comma and doubled quotes, which must come out as one name.
  const { changes } = await admin.previewSupplierPriceImport(
    XINGHE,
    csv(
      'externalModelId,siteGroupExternalId,pricingMode,modelRatioMicros,completionRatioMicros,perUnitType',
      '"gpt, ""turbo""",standard,new_api_ratio,1500000,4000000',
    ),
  )
  // A ratio of 1.5 gives a base input price of 3_000_000, and the completion ratio of 4 makes the
  // output 12_000_000. The list names no group multiplier, so 0.8 comes from the group: 3_000_000
  // × 0.8 = 2_400_000 and 12_000_000 × 0.8 = 9_600_000.
  expect(changes[0]?.after).toMatchObject({
    externalModelId: 'gpt, "turbo"',
    baseInputMicrounitsPerMillionTokens: 3_000_000,
    baseOutputMicrounitsPerMillionTokens: 12_000_000,
    inputMicrounitsPerMillionTokens: 2_400_000,
    outputMicrounitsPerMillionTokens: 9_600_000,
    perUnitType: null,
    groupMultiplierMicros: 800_000,
    unavailableReasons: { cacheRead: '未提供缓存读取价格', perUnit: '未提供按次价格' },
  })
})

test('a preview tells what changes, and a commit carries it out', async () => {
  const { admin, state, importPrices } = open()
  // Three different cases: a known model name in a group the site does not have yet, a price that
  // jumps, and an alias without a mapping. The first price is a string on purpose and must be read
  // as a number.
  const input = json(
    { externalModelId: 'glm-5.2', siteGroupExternalId: 'vip', inputMicrounitsPerMillionTokens: '7' },
    {
      externalModelId: 'gpt-5.6-turbo-2026-06-01',
      inputMicrounitsPerMillionTokens: 2_600_001,
      outputMicrounitsPerMillionTokens: 6_000_000,
    },
    { externalModelId: 'openai/latest', precision: 'estimated' },
  )
  const preview = await admin.previewSupplierPriceImport(CANGHAI, input)
  expect(preview.changes.map(({ kind }) => kind)).toEqual(['added', 'abnormal', 'added'])
  // The abnormal row is also counted as changed, so 2 added and 1 changed make up the 3 rows.
  expect(preview).toMatchObject({
    summary: { totalRows: 3, added: 2, changed: 1, removed: 0, unmapped: 2, abnormalChanges: 1 },
    unmappedExternalModelIds: ['glm-5.2', 'openai/latest'],
    warnings: ['1 条价格变动达到或超过 50%', '2 个模型尚未确认映射，不会参与比价'],
  })

  const { snapshot } = await importPrices(CANGHAI, input)
  expect(snapshot).toMatchObject({ rowCount: 3, precision: 'estimated', active: true })
  // The new snapshot takes over from the earlier one; a site must not end up with two active price
  // lists.
  expect(state.supplierSnapshots.filter(({ siteId, active }) => siteId === CANGHAI && active)).toHaveLength(1)
  // The commit created this group, because the list named it and the site had none like it.
  expect(state.supplierSiteGroups.at(-1)).toMatchObject({
    siteId: CANGHAI,
    externalId: 'vip',
    eligible: true,
  })
  // The first two mappings were there before. A matching name only yields a suggestion, and while
  // `confirmedAt` is null the model still counts as unmapped. The alias gets no suggestion at all.
  expect(await admin.supplierModelMappings(CANGHAI)).toMatchObject([
    {},
    {},
    { canonicalModelId: 'glm-5.2', matchMethod: 'suggested', confirmedAt: null, dynamicAlias: false },
    { canonicalModelId: null, matchMethod: null, confirmedAt: null, dynamicAlias: true },
  ])
})

test('the same prices are stored once, and older ones come back to life', async () => {
  const { state, importPrices } = open()
  // The demo state already holds the published prices as the active list, so there is nothing to
  // store or to switch.
  expect(await importPrices(XINGHE, published())).toMatchObject({ deduplicated: true, activated: false })

  const [cheap, dear] = [json({ perUnitMicrounits: 1 }), json({ perUnitMicrounits: 9 })]
  const first = await importPrices(XINGHE, cheap)
  expect(first).toMatchObject({ deduplicated: false, activated: true })
  // Repeating the active list changes nothing. Only after `dear` has replaced it does importing it
  // again activate something.
  expect(await importPrices(XINGHE, cheap)).toMatchObject({ deduplicated: true, activated: false })
  await importPrices(XINGHE, dear)
  // Counted after both lists are stored, so the last import must reuse the old rows as well as the
  // old snapshot id.
  const stored = state.supplierPrices.length
  expect(await importPrices(XINGHE, cheap)).toMatchObject({
    deduplicated: true,
    activated: true,
    snapshot: { id: first.snapshot.id, active: true },
  })
  expect(state.supplierPrices).toHaveLength(stored)
})

test('the hash of a price list does not depend on the order of its rows', () => {
  const { supplierPrices } = createDemoState(0)
  const hash = supplierPricesHash(supplierPrices)
  // Eight hex digits repeated eight times, 64 in all.
  expect(hash).toMatch(/^([\da-f]{8})\1{7}$/)
  // `toReversed` returns a copy, so the hash is taken over the same rows in the opposite order.
  expect(supplierPricesHash(supplierPrices.toReversed())).toBe(hash)
  expect(supplierPricesHash(supplierPrices.slice(1))).not.toBe(hash)
})

// Abnormal means more than double or less than half, with both limits still normal: 200 and 50
// pass, 201 and 49 do not. A price that rises from zero or appears where there was none is
// abnormal too.
test.each([
  [100, 201, true],
  [100, 200, false],
  [100, 50, false],
  [100, 49, true],
  [0, 1, true],
  [null, 0, true],
  [null, null, false],
])('a price going from %s to %s: abnormal is %s', (before, after, isAbnormal) => {
  // Borrows a complete row from the demo, so the two sides differ in the unit price and nothing
  // else.
  const [row] = createDemoState(0).supplierPrices
  if (!row) throw new Error('The demo begins with prices')
  const at = (perUnitMicrounits: number | null) => ({ ...row, perUnitMicrounits })
  expect(isAbnormalPriceChange(at(before), at(after))).toBe(isAbnormal)
})

// Some lists break two rules to pin which is reported first: an unknown `pricingMode` wins over an
// unknown `precision`. The overflow case multiplies the largest safe integer by 1.000001. A site
// without a base address is refused even when an address is given, because there is no host to
// compare it with.
test.each<[siteId: string, input: SupplierImportInput, code: string, message: string]>([
  [CANGHAI, published(), 'INVALID_SUPPLIER_INPUT', '站点未配置 Base URL，请填写公开价格 URL'],
  [CANGHAI, published('https://a.example'), 'INVALID_SUPPLIER_INPUT', '站点 Base URL 不合法'],
  [XINGHE, published('prices'), 'INVALID_SUPPLIER_INPUT', '公开价格 URL 不合法'],
  ...[
    'https://other.example/api/pricing',
    'http://xinghe.example/api/pricing',
    'https://xinghe.example/api/pricing#x',
    'https://me@xinghe.example/api/pricing',
    'https://xinghe.example/admin',
  ].map(
    url =>
      [XINGHE, published(url), 'BLOCKED_URL', '只允许访问公开 HTTPS 地址'] satisfies [
        string,
        SupplierImportInput,
        string,
        string,
      ],
  ),
  [XINGHE, csv(' '), 'INVALID_SUPPLIER_INPUT', '请粘贴价格数据'],
  [XINGHE, csv('externalModelId'), 'INVALID_SUPPLIER_INPUT', 'CSV 至少需要表头和一行价格'],
  [XINGHE, csv('a', '"b'), 'INVALID_SUPPLIER_INPUT', 'CSV 引号未闭合'],
  [
    XINGHE,
    csv('externalModelId,siteGroupExternalId', 'm'),
    'INVALID_SUPPLIER_INPUT',
    'externalModelId 与 siteGroupExternalId 为必填项',
  ],
  [XINGHE, { ...json(), content: '{' }, 'INVALID_SUPPLIER_JSON', '手工 JSON 格式无效'],
  [XINGHE, json(), 'INVALID_SUPPLIER_JSON', 'JSON 必须是非空数组或包含 rows 数组'],
  [XINGHE, json({}, {}), 'INVALID_SUPPLIER_INPUT', '同一模型、分组和计费单位不能重复'],
  [XINGHE, json({ pricingMode: 'free', precision: 'x' }), 'INVALID_SUPPLIER_INPUT', 'pricingMode 不受支持'],
  [
    XINGHE,
    json({ perUnitMicrounits: 1.5 }),
    'INVALID_SUPPLIER_INPUT',
    'perUnitMicrounits 必须是非负安全整数',
  ],
  [
    XINGHE,
    json({ pricingMode: 'new_api_ratio', modelRatioMicros: 1, completionRatioMicros: 0 }),
    'INVALID_SUPPLIER_INPUT',
    'New API 价格行必须提供正 modelRatioMicros 与 completionRatioMicros',
  ],
  [
    XINGHE,
    json({ pricingMode: 'direct_base', perUnitMicrounits: 2 ** 53 - 1, groupMultiplierMicros: 1_000_001 }),
    'SUPPLIER_PRICE_OVERFLOW',
    '比价结果超出安全整数范围',
  ],
])('%s refuses the price list %j', async (siteId, input, code, message) => {
  const { admin, site } = open()
  await expect(admin.previewSupplierPriceImport(siteId, input)).rejects.toMatchObject({ code, message })
  // The refusal is also recorded on the site, so this error leaves a trace in the state although
  // no prices were stored.
  expect(site(siteId)).toMatchObject({ lastImportFailureCode: code, lastImportFailedAt: expect.any(String) })
})

// Loopback, private and link-local hosts. Here the site's own base address points there, so
// matching the host of the site is not enough to pass.
test.each(['127.0.0.1', '10.1.2.3', '192.168.0.1', '169.254.1.1', '172.31.0.1', 'localhost', '[::1]'])(
  'a site at %s is not asked for its prices',
  async host => {
    const { admin, site } = open()
    Object.assign(site(XINGHE) ?? {}, { baseUrl: `https://${host}/` })
    await expect(admin.previewSupplierPriceImport(XINGHE, published())).rejects.toMatchObject({
      code: 'BLOCKED_URL',
    })
  },
)

// The attempts build on each other: a wrong site or a late try must leave the preview in place, or
// the later commit with key `c` could not succeed.
test('a preview is good for one commit at its own site within half an hour', async () => {
  const { admin, clock, site } = open()
  const { previewId } = await admin.previewSupplierPriceImport(XINGHE, published())
  const commit = (siteId: string, key: string) => admin.commitSupplierPriceImport(siteId, { previewId }, key)
  await expect(commit(BEIDOU, 'a')).rejects.toMatchObject({ code: 'SUPPLIER_PREVIEW_NOT_FOUND' })
  // Moves to the exact end of the half hour, which already counts as expired.
  clock.advance(30 * 60_000)
  await expect(commit(XINGHE, 'b')).rejects.toMatchObject({ code: 'SUPPLIER_PREVIEW_EXPIRED', status: 410 })
  expect(site(XINGHE)?.lastImportFailureCode).toBe('SUPPLIER_PREVIEW_EXPIRED')

  // One millisecond earlier the same preview works again, and success clears the failure recorded
  // just before.
  clock.advance(-1)
  await commit(XINGHE, 'c')
  expect(site(XINGHE)).toMatchObject({ lastImportFailedAt: null, lastImportFailureCode: null })
  // Spent by the commit above, so it is now unknown rather than expired.
  await expect(commit(XINGHE, 'd')).rejects.toMatchObject({ code: 'SUPPLIER_PREVIEW_NOT_FOUND' })
})

test('a site with plans has exactly one default plan', async () => {
  const { admin, state } = open()
  const defaults = (siteId: string) =>
    state.supplierTopupPlans.filter(plan => plan.siteId === siteId && plan.isDefault).map(({ id }) => id)
  const [normal, small] = ['supplier-topup-xinghe-default', 'supplier-topup-xinghe-small']
  // The key is built from the plan and the patch, so different changes never share one.
  const update = (planId: string, patch: object) =>
    admin.updateSupplierTopupPlan(XINGHE, planId, patch, JSON.stringify([planId, patch]))

  const refusal = { code: 'SUPPLIER_DEFAULT_TOPUP_REQUIRED' }
  // The default can be handed to another plan but not simply dropped, neither by clearing the flag
  // nor by archiving the plan.
  await expect(update(normal, { isDefault: false })).rejects.toMatchObject(refusal)
  await expect(update(normal, { archivedAt: '2026-09-01T00:00:00Z' })).rejects.toMatchObject(refusal)
  // Choosing a new default takes the flag from the old one in the same step. The currency is
  // accepted in lower case with blanks around it.
  await update(small, { isDefault: true, paidCurrency: ' usdt ' })
  expect(defaults(XINGHE)).toEqual([small])

  const site = await admin.createSupplierSite({ name: ' 新站 ' }, 'site')
  expect(site).toMatchObject({ name: '新站', unitLabel: '额度', staleAfterHours: 168, enabled: true })
  const plan = { name: '首档', paidAmountMicrounits: 0, landedCnyMicrounits: 1, creditedStationMicrounits: 1 }
  // A first plan becomes the default even though it asks not to be. The second takes over because
  // it asks for it.
  const first = await admin.createSupplierTopupPlan(site.id, { ...plan, isDefault: false }, 'first')
  expect(defaults(site.id)).toEqual([first.id])
  const second = await admin.createSupplierTopupPlan(site.id, { ...plan, isDefault: true }, 'second')
  expect(defaults(site.id)).toEqual([second.id])
})

/**
 * Valid with the smallest amounts, so a case fails for the one value it changes.
 */
const PLAN = { name: 'x', paidAmountMicrounits: 1, landedCnyMicrounits: 1, creditedStationMicrounits: 1 }

// Several cases carry a second mistake to pin the order of checks: a blank name is reported before
// a threshold of 0, a threshold of 1.5 before an unknown group, and a taken group id before a
// multiplier of 0. The taken id has blanks around it, so it must be trimmed before it is compared.
// A plan of another site counts as not found.
test.each<[message: string, code: string, run: (admin: Admin) => Promise<unknown>]>([
  [
    '站点名称不能为空',
    'INVALID_SUPPLIER_INPUT',
    admin => admin.createSupplierSite({ name: ' ', staleAfterHours: 0 }, 'k'),
  ],
  [
    'ID supplier-site-xinghe 已被使用',
    'CONFLICT',
    admin => admin.createSupplierSite({ name: 'x', id: XINGHE }, 'k'),
  ],
  [
    '过期阈值必须是正整数小时',
    'INVALID_SUPPLIER_INPUT',
    admin => admin.updateSupplierSite(XINGHE, { syncGroupExternalId: 'discount', staleAfterHours: 1.5 }, 'k'),
  ],
  [
    '同步分组不存在',
    'NOT_FOUND',
    admin => admin.updateSupplierSite(XINGHE, { syncGroupExternalId: 'discount' }, 'k'),
  ],
  [
    '落地人民币成本必须大于 0',
    'INVALID_SUPPLIER_INPUT',
    admin => admin.createSupplierTopupPlan(XINGHE, { ...PLAN, landedCnyMicrounits: 0 }, 'k'),
  ],
  [
    '充值档位不存在',
    'NOT_FOUND',
    admin => admin.updateSupplierTopupPlan(BEIDOU, 'supplier-topup-xinghe-small', {}, 'k'),
  ],
  [
    '该站点分组 ID 已存在',
    'SUPPLIER_GROUP_TAKEN',
    admin => admin.createSupplierSiteGroup(XINGHE, { externalId: ' standard ', multiplierMicros: 0 }, 'k'),
  ],
  [
    '分组倍率必须大于 0',
    'INVALID_SUPPLIER_INPUT',
    admin =>
      admin.updateSupplierSiteGroup(XINGHE, 'supplier-group-xinghe-priority', { multiplierMicros: 0 }, 'k'),
  ],
  [
    '统一模型不存在',
    'NOT_FOUND',
    admin =>
      admin.updateSupplierModelMapping(
        { siteId: XINGHE, externalModelId: 'x', canonicalModelId: 'none' },
        'k',
      ),
  ],
  ['上游站点不存在', 'NOT_FOUND', admin => admin.supplierSnapshots('none')],
])('a change is refused with %s', async (message, code, run) => {
  const { admin, state } = open()
  // A deep copy, since the API changes `state` in place and a plain reference would be equal to
  // itself. A refused change must leave no trace, unlike a refused import, which is recorded on
  // its site.
  const before = structuredClone(state)
  await expect(run(admin)).rejects.toMatchObject({ code, message })
  expect(state).toEqual(before)
})

test('a mapping is confirmed by choosing a model and open again without one', async () => {
  const { admin } = open()
  const target = { siteId: CANGHAI, externalModelId: 'claude-sonnet-latest' }
  const set = (canonicalModelId: string | null) =>
    admin.updateSupplierModelMapping({ ...target, canonicalModelId }, String(canonicalModelId))
  // Choosing the model sets `confirmedAt`, while the mapping keeps its `suggested` method and its
  // confidence of 0.82.
  expect(await set('claude-sonnet-latest')).toMatchObject({
    canonicalModelDisplayName: 'Claude Sonnet',
    matchMethod: 'suggested',
    confidenceMicros: 820_000,
    confirmedAt: expect.any(String),
    dynamicAlias: true,
  })
  // Clearing the model reopens the mapping but does not remove it, so the site still lists two.
  expect(await set(null)).toMatchObject({ canonicalModelId: null, matchMethod: null, confirmedAt: null })
  expect(await admin.supplierModelMappings(CANGHAI)).toHaveLength(2)
})
