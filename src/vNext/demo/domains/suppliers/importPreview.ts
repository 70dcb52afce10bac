/*
 * Works out what a price list would change at a site, without changing the site. The incoming rows
 * and the active ones are keyed alike, `priceChanges` sorts their differences into kinds, and the
 * counts of those kinds feed both the summary and the warnings. The caller keeps the result with
 * its rows, and the hash later tells a commit whether the same prices are already stored.
 */
import type {
  SupplierImportPreview,
  SupplierPrice,
  SupplierPriceChange,
  SupplierSite,
} from '../../../core/api/types'
import { randomUuid } from '../../engine/ids'
import type { DemoState } from '../../state/types'
import { supplierInputError } from './amounts'
import {
  activeRows,
  isAbnormalPriceChange,
  projectSupplierPrice,
  supplierPriceKey,
  supplierPricesHash,
} from './priceRows'

/**
 * Rows with the same key collapse into the last one, so a map smaller than its list reveals
 * duplicates.
 */
const byKey = (prices: readonly SupplierPrice[]) =>
  new Map(prices.map(price => [supplierPriceKey(price), price]))

function priceChanges(
  current: ReadonlyMap<string, SupplierPrice>,
  incoming: ReadonlyMap<string, SupplierPrice>,
): SupplierPriceChange[] {
  const change = (
    kind: SupplierPriceChange['kind'],
    { externalModelId, siteGroupExternalId }: SupplierPrice,
    before: SupplierPrice | null,
    after: SupplierPrice | null,
  ): SupplierPriceChange => ({ kind, externalModelId, siteGroupExternalId, before, after })

  const arrived = [...incoming].flatMap(([key, after]) => {
    const before = current.get(key)
    if (!before) return change('added', after, null, after)
    // Text equality depends on the order of the properties. Both sides must build their rows in
    // the same order, or equal prices would be reported as changed.
    if (JSON.stringify(before) === JSON.stringify(after)) return []
    return change(isAbnormalPriceChange(before, after) ? 'abnormal' : 'changed', after, before, after)
  })
  // A list replaces the site's prices as a whole: whatever it leaves out counts as removed.
  const removed = [...current].flatMap(([key, before]) =>
    incoming.has(key) ? [] : change('removed', before, before, null),
  )
  return [...arrived, ...removed]
}

/** What a price list would change at the site if it were committed. */
export function buildSupplierImportPreview(
  state: DemoState,
  site: SupplierSite,
  source: Pick<SupplierImportPreview, 'sourceType' | 'sourceUrl'>,
  rows: readonly SupplierPrice[],
  expiresAt: string,
): SupplierImportPreview {
  const incoming = byKey(rows)
  // Three rows of which two share a key give a map of size 2, and the list is refused.
  if (incoming.size < rows.length) throw supplierInputError('同一模型、分组和计费单位不能重复')
  // Stored rows also carry `siteId` and `snapshotId`, so they are projected first to be comparable
  // with incoming ones.
  const changes = priceChanges(byKey(activeRows(state, site).map(projectSupplierPrice)), incoming)

  const mapped = new Set(
    state.supplierModelMappings
      .filter(
        ({ siteId, canonicalModelId, confirmedAt }) => siteId === site.id && canonicalModelId && confirmedAt,
      )
      .map(({ externalModelId }) => externalModelId),
  )
  const unmappedExternalModelIds = [...new Set(rows.map(({ externalModelId }) => externalModelId))].filter(
    externalModelId => !mapped.has(externalModelId),
  )

  const count = (wanted: SupplierPriceChange['kind']) => changes.filter(({ kind }) => kind === wanted).length
  const [abnormal, removed, unmapped] = [count('abnormal'), count('removed'), unmappedExternalModelIds.length]
  // Abnormal changes are counted twice on purpose of the summary: 3 changed and 2 abnormal ones
  // give `changed` 5 and `abnormalChanges` 2.
  return {
    previewId: `supplier-preview-${randomUuid()}`,
    siteId: site.id,
    ...source,
    expiresAt,
    normalizedHash: supplierPricesHash(rows),
    summary: {
      totalRows: rows.length,
      added: count('added'),
      changed: count('changed') + abnormal,
      removed,
      unmapped,
      abnormalChanges: abnormal,
    },
    changes,
    unmappedExternalModelIds,
    warnings: [
      abnormal > 0 && `${abnormal} 条价格变动达到或超过 50%`,
      removed > 0 && `${removed} 条现有价格将在提交后移除`,
      unmapped > 0 && `${unmapped} 个模型尚未确认映射，不会参与比价`,
    ].filter(warning => warning !== false),
  }
}
