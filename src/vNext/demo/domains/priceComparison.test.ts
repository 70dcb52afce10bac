/*
 * Runs the supplier price comparison and the price sync through the mock admin API, on a clock
 * that stands still until a test moves it. `open` hands the same clock and state to the API and to
 * the test, so a test can edit `state` and see the effect in its next call. The comparison tests
 * pin ranking, ties, missing prices and refused usage. The sync tests follow a preview into its
 * commit, which depends on what the catalogue, the mappings and the clock did in between.
 */
import { expect, test } from 'vitest'
import type { SupplierComparisonInput } from '../../core/api/types'
import { createStillClock } from '../engine/clock'
import { createMockQichuanApi } from '../index'
import { createDemoState } from '../state/create'

const XINGHE = 'supplier-site-xinghe'
const BEIDOU = 'supplier-site-beidou'
const TURBO = 'gpt-5.6-turbo'

function open(time = '2026-09-15T10:00:00+08:00') {
  const clock = createStillClock(time)
  const state = createDemoState(clock.now())
  return { clock, state, admin: createMockQichuanApi({ clock, state }).admin }
}

/**
 * Nearly eight weeks before the default time of `open`. Prices that can be ranked at this moment
 * are well past their 168 hours at the default one.
 */
const FRESH = '2026-07-21T10:00:00Z'
/**
 * With a million tokens each way, a total is the input price plus the output price: 1_200_000 +
 * 4_800_000 = 6_000_000 for the cheapest row below.
 */
const MILLION: SupplierComparisonInput = {
  canonicalModelId: TURBO,
  usage: { inputTokens: 1_000_000, outputTokens: 1_000_000, cacheReadTokens: 0, cacheWriteTokens: 0 },
}

test('fresh prices are ranked by what the usage costs in yuan', async () => {
  const { admin } = open(FRESH)
  const { rows } = await admin.calculateSupplierPriceComparison(MILLION)
  // Rows that may not be ranked follow the ranked ones even when they cost less: 4_875_000 stands
  // after 6_900_000 because its group is not eligible.
  const summary = rows.map(row => [
    row.site.name,
    row.group?.name,
    row.rank,
    row.scenarioTotalMicrounits,
    row.eligibilityReasons.join(),
  ])
  // Station prices through the default plans: ¥0.5 a credit, ¥6.9 a credit, ¥1.25 a credit.
  expect(summary).toEqual([
    ['星河中转', '标准组', 1, 6_000_000, ''],
    ['北斗节点', '折扣组', 2, 6_210_000, ''],
    ['北斗节点', '标准组', 3, 6_900_000, ''],
    ['星河中转', '优先组', null, 4_875_000, 'site_group_ineligible'],
    ['沧海 API', '默认组', null, 9_125_000, 'stale_snapshot,estimated_price'],
  ])
  // Raw prices are in station credits. At ¥0.5 a credit, 2_400_000 becomes 1_200_000 and an image
  // goes from 1_000_000 to 500_000. A price the site lacks stays null and gets a reason, not a
  // zero.
  expect(rows[0]).toMatchObject({
    cheapest: true,
    rawPrices: { input: 2_400_000, perUnit: { image: 1_000_000 } },
    effectiveCnyPrices: { input: 1_200_000, cacheWrite: null, perUnit: { image: 500_000 } },
    unavailableReasons: { cacheWrite: '未提供缓存写入价格' },
  })
  expect(rows[0]?.unavailableReasons).not.toHaveProperty('perUnit')
})

test('old prices are shown but not ranked', async () => {
  const { rows } = await open().admin.calculateSupplierPriceComparison(MILLION)
  expect(rows.map(({ rank }) => rank)).toEqual([null, null, null, null, null])
  expect(rows[0]).toMatchObject({ stale: true, warnings: ['价格超过 168 小时未更新'] })
  // Without ranks the rows still run from cheap to dear. `toSorted` returns a copy, so the
  // received order is compared with a sorted one and not with itself.
  const totals = rows.map(row => row.scenarioTotalMicrounits)
  expect(totals).toEqual(totals.toSorted((a, b) => Number(a) - Number(b)))
})

test('equal totals share a rank', async () => {
  const { admin, state } = open(FRESH)
  // The discount row now costs 200_000 + 800_000 = 1_000_000 credits, and at ¥6.9 a credit that is
  // 6_900_000, the same as the standard row of its site.
  for (const row of state.supplierPrices) {
    if (row.siteGroupExternalId === 'discount') {
      row.inputMicrounitsPerMillionTokens = 200_000
      row.outputMicrounitsPerMillionTokens = 800_000
    }
  }
  // Makes the 4_875_000 row eligible, so it takes rank 1 and pushes the 6_000_000 row to 2. The
  // two equal rows then share 3, and the stale one stays unranked.
  state.supplierSiteGroups.forEach(group => {
    if (group.siteId === XINGHE) group.eligible = true
  })
  const { rows } = await admin.calculateSupplierPriceComparison(MILLION)
  expect(rows.map(({ rank, cheapest }) => [rank, cheapest])).toEqual([
    [1, true],
    [2, false],
    [3, false],
    [3, false],
    [null, false],
  ])
})

test('what the usage needs and a site does not sell leaves the row without a total', async () => {
  const { admin } = open(FRESH)
  // The blanks around the unit are deliberate: it must still find the `image` price and be
  // reported as `unit:image`.
  const units = [{ unitType: ' image ', count: 3 }]
  const compare = (change: Partial<SupplierComparisonInput>) =>
    admin.calculateSupplierPriceComparison({ ...MILLION, siteIds: [XINGHE], ...change })

  // Three images at 500_000 add 1_500_000 to the 6_000_000 for tokens. The second group has token
  // prices but none for images, and one missing part makes the whole total null instead of a
  // partial sum.
  const { rows } = await compare({ usage: { ...MILLION.usage, units } })
  expect(rows).toMatchObject([
    { scenarioTotalMicrounits: 7_500_000, rank: 1 },
    {
      scenarioTotalMicrounits: null,
      eligibilityReasons: ['site_group_ineligible', 'scenario_price_missing'],
      unavailableReasons: { 'unit:image': '站点未提供 image 单价' },
    },
  ])

  // An override that names no plan does not fall back to the default plan. Without a plan nothing
  // can be turned into yuan, so token and image prices become null together.
  const unknownPlan = await compare({ topupPlanOverrides: { [XINGHE]: 'none' } })
  expect(unknownPlan.rows[0]).toMatchObject({
    topupPlan: null,
    scenarioTotalMicrounits: null,
    eligibilityReasons: ['topup_plan_not_found', 'scenario_price_missing'],
    effectiveCnyPrices: { input: null, perUnit: { image: null } },
    unavailableReasons: { input: '站点没有可用的充值档位，无法折算人民币' },
  })
  // The row costs 12_000_000 credits, so this plan works out at ¥0.625 a credit against ¥0.5 for
  // the default one.
  const small = await compare({ topupPlanOverrides: { [XINGHE]: 'supplier-topup-xinghe-small' } })
  expect(small.rows[0]?.scenarioTotalMicrounits).toBe(7_500_000)
})

// The blank unit also has a negative count, which pins that the type is checked first. In the
// overflow case the parts of the standard row come to 6e15 and 7.2e15; both are safe integers, but
// their sum is not.
test.each<[Partial<SupplierComparisonInput['usage']>, code: string, message: string]>([
  [{ cacheReadTokens: -1 }, 'INVALID_SUPPLIER_INPUT', 'cacheReadTokens 必须是非负安全整数'],
  [{ units: [{ unitType: ' ', count: -1 }] }, 'INVALID_SUPPLIER_INPUT', 'unitType 不能为空'],
  [
    { units: [{ unitType: 'image', count: 0.5 }] },
    'INVALID_SUPPLIER_INPUT',
    'units.image 必须是非负安全整数',
  ],
  [{ inputTokens: 5e15, outputTokens: 1.5e15 }, 'SUPPLIER_PRICE_OVERFLOW', '比价结果超出安全整数范围'],
])('the usage %j is refused', async (usage, code, message) => {
  const input = { ...MILLION, usage: { ...MILLION.usage, ...usage }, siteIds: [XINGHE] }
  await expect(open().admin.calculateSupplierPriceComparison(input)).rejects.toMatchObject({ code, message })
})

test('a site passes its prices on to the catalogue, once', async () => {
  const { admin, state } = open()
  // The default markup is ×1.5, so a cost of 1_200_000 is proposed as 1_800_000. The site sells no
  // cache writes, so that dimension is listed as kept.
  const preview = await admin.previewPriceSync(XINGHE)
  expect(preview).toMatchObject({
    summary: { total: 1, changed: 1, unchanged: 0, abnormal: 0, unselectable: 0 },
    rows: [
      {
        proposed: { input: 1_800_000, output: 7_200_000, cacheRead: 180_000, cacheWrite: null },
        keptDimensions: ['cacheWrite'],
        markupSource: 'default',
        breakdown: { costCny: { input: 1_200_000, output: 4_800_000, cacheRead: 120_000 } },
      },
    ],
  })

  const commit = (modelIds: string[], key: string) =>
    admin.commitPriceSync(XINGHE, { previewId: preview.previewId, modelIds }, key)
  // These two refusals must not use up the preview, or the commit with key `c` further down would
  // fail. One unknown model refuses the whole request, including the valid one beside it.
  await expect(commit([], 'a')).rejects.toMatchObject({ message: 'modelIds 不能为空' })
  await expect(commit([TURBO, 'x'], 'b')).rejects.toMatchObject({ message: '模型 x 不在本次预览中' })
  const priceVersion = `sync-20260915-${XINGHE}`
  const result = { applied: [TURBO], skipped: [], priceVersion }
  // A model named twice is applied once.
  expect(await commit([TURBO, TURBO], 'c')).toEqual(result)
  expect(state.models.find(({ id }) => id === TURBO)).toMatchObject({
    inputPricePerMillionMicrounits: 1_800_000,
    outputPricePerMillionMicrounits: 7_200_000,
    cachedInputPricePerMillionMicrounits: 180_000,
    priceVersion,
  })
  // The same key with the same input gives the first answer again, although the preview is already
  // spent. A new key reaches the preview lookup and is refused.
  expect(await commit([TURBO, TURBO], 'c')).toEqual(result)
  await expect(commit([TURBO], 'd')).rejects.toMatchObject({ code: 'SYNC_PREVIEW_NOT_FOUND' })
  expect((await admin.previewPriceSync(XINGHE)).summary).toMatchObject({ changed: 0, unchanged: 1 })
})

test('a sync leaves alone what changed after its preview, and an old preview is gone', async () => {
  const { admin, clock, state } = open()
  const commit = async (prepare: () => void) => {
    const { previewId } = await admin.previewPriceSync(XINGHE)
    // `prepare` runs between preview and commit, the gap in which prices can drift or time can
    // pass.
    prepare()
    return admin.commitPriceSync(XINGHE, { previewId, modelIds: [TURBO] }, previewId)
  }
  const model = state.models.find(({ id }) => id === TURBO)
  // `Object.assign` changes the model inside `state`. Cache writes are a price this site does not
  // even offer, yet a change there still counts as drift.
  const drifted = commit(() => Object.assign(model ?? {}, { cacheWritePricePerMillionMicrounits: 1 }))
  expect(await drifted).toMatchObject({
    applied: [],
    skipped: [{ modelId: TURBO, reason: 'price_drifted' }],
  })
  // Half an hour to the millisecond is already too late.
  await expect(commit(() => clock.advance(30 * 60_000))).rejects.toMatchObject({
    code: 'SYNC_PREVIEW_NOT_FOUND',
  })
})

test('a sync says what keeps a model out, and what a site still lacks', async () => {
  const { admin, state } = open()
  // Neither name has a price row at the site. `gpt-latest` also points at a model that is mapped
  // already, so it collects two reasons while the earlier mapping stays selectable.
  for (const externalModelId of ['gpt-latest', 'glm-latest']) {
    const canonicalModelId = externalModelId === 'gpt-latest' ? TURBO : 'glm-5.2'
    await admin.updateSupplierModelMapping(
      { siteId: XINGHE, externalModelId, canonicalModelId },
      externalModelId,
    )
  }
  const { rows, summary } = await admin.previewPriceSync(XINGHE)
  expect(rows.map(({ reasons }) => reasons)).toEqual([
    [],
    ['duplicate_canonical_mapping', 'upstream_row_missing'],
    ['upstream_row_missing'],
  ])
  expect(rows[2]).toMatchObject({ proposed: { cacheRead: null }, breakdown: { pricingMode: 'unknown' } })
  expect(summary).toMatchObject({ total: 3, unselectable: 2 })

  const lacks = (code: string) =>
    expect(admin.previewPriceSync(BEIDOU)).rejects.toMatchObject({ code, status: 409 })
  // The site sells through two groups, so one has to be chosen before its prices can be passed on.
  await lacks('SYNC_GROUP_REQUIRED')
  await admin.updateSupplierSite(BEIDOU, { syncGroupExternalId: 'standard' }, 'k')
  state.supplierModelMappings = []
  await lacks('SYNC_NO_MAPPED_MODELS')
  // `FRESH` lies before the clock, so the plans have expired. The mappings are still empty here,
  // which pins that the plan is checked before them.
  state.supplierTopupPlans = state.supplierTopupPlans.map(plan => ({ ...plan, validTo: FRESH }))
  await lacks('SYNC_TOPUP_PLAN_REQUIRED')
})

test('the markup moves the price floor with it', async () => {
  const { admin } = open()
  await expect(admin.updatePriceSyncSettings({ defaultMarkupMicros: 0 }, 'a')).rejects.toMatchObject({
    message: '默认加价倍率必须是正安全整数微单位',
  })
  // A markup of 2_000_000 micros is ×2. The floor is not set separately and must read back as the
  // same number.
  await admin.updatePriceSyncSettings({ defaultMarkupMicros: 2_000_000 }, 'b')
  expect(await admin.priceSyncSettings()).toEqual({
    defaultMarkupMicros: 2_000_000,
    priceFloorMarkupMicros: 2_000_000,
  })
})
