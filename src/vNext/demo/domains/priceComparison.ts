/*
 * Serves the admin calls that compare supplier prices and carry a site's prices into the model
 * catalogue. The calculations live in the supplier helpers; this code adds the settings, the
 * stored previews and the writes. A sync takes two calls: a preview is computed and kept in
 * `state.priceSyncPreviews`, then a commit names models from it and writes the prices stored
 * there. The commit takes ids and no prices, so what was shown is what gets written.
 */
import type { PriceSyncResult, SupplierComparisonInput } from '../../core/api/types'
import type { ApiPart } from '../engine/api'
import type { DemoContext } from '../engine/context'
import { refusal } from '../engine/errors'
import { cutText } from '../shared/cutText'
import { supplierInputError } from './suppliers/amounts'
import { compareSupplierPrices } from './suppliers/comparison'
import { buildPriceSyncPreview, cataloguePrices, hasSamePrices } from './suppliers/priceSync'
import { requireSite } from './suppliers/records'

const MAX_PRICE_VERSION = 100

/** Where a model is cheapest to buy, and what it sells for when a site's prices are passed on. */
export function createPriceComparisonDomain(context: DemoContext) {
  const { state, clock, nowText, adminRead, write, writeOnce } = context

  // Echoes the question with no rows, so the empty answer has the same shape as a real one.
  const emptyComparison = ({ canonicalModelId, usage }: SupplierComparisonInput) => ({
    canonicalModelId,
    calculatedAt: nowText(),
    usage,
    rows: [],
  })

  return {
    admin: {
      calculateSupplierPriceComparison: input =>
        adminRead(() => compareSupplierPrices(state, input, clock.now()), {
          emptyValue: emptyComparison(input),
        }),

      priceSyncSettings: () =>
        adminRead(() => ({
          defaultMarkupMicros: state.priceSyncDefaultMarkupMicros,
          priceFloorMarkupMicros: state.priceSyncDefaultMarkupMicros,
        })),

      updatePriceSyncSettings: (input, key) =>
        writeOnce('admin.price-sync-settings.update', key, input, () => {
          const { defaultMarkupMicros } = input
          // Refuses fractions, NaN and missing values along with zero and below. A markup of ×1.5
          // is written as 1_500_000.
          if (!Number.isSafeInteger(defaultMarkupMicros) || defaultMarkupMicros <= 0) {
            throw supplierInputError('默认加价倍率必须是正安全整数微单位')
          }
          // Affects later previews. One that is already stored keeps the prices it was built with.
          state.priceSyncDefaultMarkupMicros = defaultMarkupMicros
          return { defaultMarkupMicros }
        }),

      previewPriceSync: siteId =>
        write(() => {
          const preview = buildPriceSyncPreview(state, requireSite(state, siteId), clock.now())
          // The commit finds the preview by this id, so building one changes state and has to go
          // through `write`.
          state.priceSyncPreviews.set(preview.previewId, preview)
          return preview
        }),

      commitPriceSync: (siteId, input, key) =>
        writeOnce('admin.price-sync.commit', key, { siteId, input }, () => {
          const preview = state.priceSyncPreviews.get(input.previewId)
          // An unknown id gives undefined, which differs from the site id, so it is refused here
          // together with another site's preview. The moment of expiry itself counts as expired.
          if (preview?.siteId !== siteId || Date.parse(preview.expiresAt) <= clock.now()) {
            throw refusal(404, 'SYNC_PREVIEW_NOT_FOUND', '同步预览不存在或已被使用，请重新预览')
          }
          if (!input.modelIds?.length) throw supplierInputError('modelIds 不能为空')
          // Every chosen model is checked before the first price is written, so a refusal leaves
          // the catalogue and the preview as they were. The set drops repeated ids and keeps their
          // order.
          const chosen = [...new Set(input.modelIds)].map(modelId => {
            const row = preview.rows.find(({ canonicalModelId }) => canonicalModelId === modelId)
            if (!row) throw supplierInputError(`模型 ${modelId} 不在本次预览中`)
            const { input: inputPrice, output: outputPrice, ...cachePrices } = row.proposed
            // Input and output prices are required; cache prices may be null and are passed on
            // that way.
            if (!row.selectable || inputPrice === null || outputPrice === null) {
              throw supplierInputError(`模型 ${modelId} 缺上游价格，不能同步`)
            }
            return { modelId, current: row.current, inputPrice, outputPrice, ...cachePrices }
          })

          // A date of 2026-09-15 becomes 20260915.
          const day = nowText().slice(0, 10).replaceAll('-', '')
          const priceVersion = cutText(`sync-${day}-${siteId}`, 0, MAX_PRICE_VERSION)
          const result: PriceSyncResult = { applied: [], skipped: [], priceVersion }
          for (const { modelId, current, inputPrice, outputPrice, cacheRead, cacheWrite } of chosen) {
            const model = state.models.find(({ id }) => id === modelId)
            if (!model) {
              result.skipped.push({ modelId, reason: 'model_not_found' })
            } else if (!hasSamePrices(cataloguePrices(model), current)) {
              // `current` holds the catalogue prices seen by the preview. If they have changed
              // since, the newer ones stay, and the other models are still applied.
              result.skipped.push({ modelId, reason: 'price_drifted' })
            } else {
              model.inputPricePerMillionMicrounits = inputPrice
              model.outputPricePerMillionMicrounits = outputPrice
              model.cachedInputPricePerMillionMicrounits = cacheRead
              model.cacheWritePricePerMillionMicrounits = cacheWrite
              model.priceVersion = priceVersion
              result.applied.push(modelId)
            }
          }
          // Reached even if every model was skipped, so a new attempt needs a new preview. A
          // refusal above throws first and leaves this one usable.
          state.priceSyncPreviews.delete(input.previewId)
          return result
        }),
    },
  } satisfies ApiPart
}
