/*
 * Imports price lists in two steps. A preview normalises the rows, compares them with the active
 * ones and keeps both under a preview id until it expires. A commit looks that id up, reuses or
 * stores a snapshot, makes it the site's active one, and adds groups and mappings for ids not
 * known yet. Both steps run through `atSite`, so a failure is noted on the site, where the
 * comparison holds it against the site's offers until a commit succeeds.
 */
import type { QichuanApi } from '../../../core/api/QichuanApi'
import type {
  SupplierImportInput,
  SupplierPrice,
  SupplierPriceSnapshot,
  SupplierSite,
} from '../../../core/api/types'
import type { DemoContext } from '../../engine/context'
import { refusal } from '../../engine/errors'
import { randomUuid } from '../../engine/ids'
import { compareText } from '../../engine/paging'
import { cutText } from '../../shared/cutText'
import type { StoredImportPreview } from '../../state/types'
import { supplierInputError } from './amounts'
import { buildSupplierImportPreview } from './importPreview'
import { normalizeSupplierPrice, parseSupplierCsv, parseSupplierJson } from './priceLists'
import { activeRows, projectSupplierPrice, supplierPricesHash } from './priceRows'
import { publicPriceAddress } from './publicPriceAddress'
import { isDynamicAlias, ofSite, PREVIEW_MS, requireSite } from './records'

const MAX_FAILURE_CODE = 100
/**
 * Lower than the default for a mapping set by hand, since a matching name is only a hint.
 */
const SUGGESTED_CONFIDENCE = 950_000

/**
 * Anything can be thrown, so the code is used only if it is a string; all else is recorded as
 * `INTERNAL_ERROR`.
 */
const failureCode = (error: unknown): string =>
  typeof error === 'object' && error !== null && 'code' in error && typeof error.code === 'string'
    ? cutText(error.code, 0, MAX_FAILURE_CODE)
    : 'INTERNAL_ERROR'

/** Price lists of the sites: looked at first, then committed as a snapshot. */
export function createPriceImportOperations(context: DemoContext) {
  const { state, clock, nowText, adminRead, write, writeOnce } = context

  // Leaves `activeSnapshotId` and `lastCheckedAt` alone: the last good prices stay on show with
  // their true age.
  function recordImportFailure(site: SupplierSite, error: unknown): void {
    const now = nowText()
    Object.assign(site, {
      lastImportFailedAt: now,
      lastImportFailureCode: failureCode(error),
      updatedAt: now,
    })
  }

  /** Whatever goes wrong once the site is known is noted on it. */
  function atSite<T>(siteId: string, run: (site: SupplierSite) => T): T {
    // Stands outside the `try` because without a site there is nothing to note the failure on.
    const site = requireSite(state, siteId)
    try {
      return run(site)
    } catch (error) {
      recordImportFailure(site, error)
      throw error
    }
  }

  // Every source type but `manual_csv` is parsed as JSON here; the caller handles `new_api_public`
  // before it gets this far.
  function pastedPrices(site: SupplierSite, { sourceType, content }: SupplierImportInput): SupplierPrice[] {
    const text = content?.trim() ?? ''
    if (text === '') throw supplierInputError('请粘贴价格数据')
    const rows = sourceType === 'manual_csv' ? parseSupplierCsv(text) : parseSupplierJson(text)
    return rows.map(row => normalizeSupplierPrice(site, state.supplierSiteGroups, row))
  }

  function requirePreview(siteId: string, previewId: string): StoredImportPreview {
    const stored = state.supplierImportPreviews.get(previewId)
    // Covers an unknown id and a preview made for another site with the same answer.
    if (stored?.preview.siteId !== siteId) {
      throw refusal(404, 'SUPPLIER_PREVIEW_NOT_FOUND', '导入预览不存在')
    }
    // A preview is already expired at the exact moment of `expiresAt`.
    if (Date.parse(stored.preview.expiresAt) <= clock.now()) {
      throw refusal(410, 'SUPPLIER_PREVIEW_EXPIRED', '导入预览已过期，请重新预览')
    }
    return stored
  }

  // Looks for the hash among all snapshots of the site, inactive ones included, so going back to
  // an earlier list reuses its snapshot. Failing that, the hash is computed afresh from the active
  // rows, which finds equal prices even where the active snapshot's `contentHash` differs.
  function sameSnapshot(site: SupplierSite, hash: string): SupplierPriceSnapshot | undefined {
    const snapshots = state.supplierSnapshots.filter(ofSite(site.id))
    const known = snapshots.find(({ contentHash }) => contentHash === hash)
    if (known) return known
    const active = snapshots.find(({ id }) => id === site.activeSnapshotId)
    return active && supplierPricesHash(activeRows(state, site)) === hash ? active : undefined
  }

  // Adds the snapshot, its rows and any new groups. The rows of earlier snapshots are kept, since
  // `sameSnapshot` may bring one of those back. The caller must then clear the `active` flag on
  // the others.
  function storeSnapshot(site: SupplierSite, { preview, rows }: StoredImportPreview): SupplierPriceSnapshot {
    const now = nowText()
    const snapshot: SupplierPriceSnapshot = {
      id: `supplier-snapshot-${randomUuid()}`,
      siteId: site.id,
      sourceType: preview.sourceType,
      sourceUrl: preview.sourceUrl,
      capturedAt: now,
      contentHash: preview.normalizedHash,
      rowCount: rows.length,
      precision: rows.some(({ precision }) => precision === 'estimated') ? 'estimated' : 'exact',
      active: true,
    }
    state.supplierSnapshots.unshift(snapshot)
    state.supplierPrices = [
      ...state.supplierPrices,
      ...rows.map(row => ({ siteId: site.id, snapshotId: snapshot.id, ...row })),
    ]

    const known = new Set(
      state.supplierSiteGroups.filter(ofSite(site.id)).map(({ externalId }) => externalId),
    )
    // Only groups the site lacks are added, with the multiplier of the first row that names them.
    // An existing group keeps its own multiplier even if the list differs, which the comparison
    // reports as `group_multiplier_changed`.
    for (const { siteGroupExternalId: externalId, groupMultiplierMicros: multiplierMicros } of rows) {
      if (known.has(externalId)) continue
      known.add(externalId)
      state.supplierSiteGroups.push({
        id: `supplier-group-${randomUuid()}`,
        siteId: site.id,
        externalId,
        name: externalId,
        multiplierMicros,
        eligible: true,
        archivedAt: null,
        createdAt: now,
        updatedAt: now,
      })
    }
    return snapshot
  }

  /** Each new model of the station is tied to the model of the same name, for an administrator to confirm. */
  function suggestMappings(site: SupplierSite, rows: readonly SupplierPrice[]): void {
    // Existing mappings are left untouched, whether confirmed or not. New ones are added even
    // without a matching model, so that they can be linked by hand.
    const mappings = state.supplierModelMappings.filter(ofSite(site.id))
    const known = new Set(mappings.map(({ externalModelId }) => externalModelId))
    for (const { externalModelId } of rows) {
      if (known.has(externalModelId)) continue
      known.add(externalModelId)
      // The match is by exact id; a name that differs in case finds nothing.
      const model = state.models.find(({ id }) => id === externalModelId)
      state.supplierModelMappings.push({
        siteId: site.id,
        siteName: site.name,
        externalModelId,
        canonicalModelId: model?.id ?? null,
        canonicalModelDisplayName: model?.displayName ?? null,
        matchMethod: model ? 'suggested' : null,
        confidenceMicros: model ? SUGGESTED_CONFIDENCE : null,
        confirmedAt: null,
        dynamicAlias: isDynamicAlias(externalModelId),
        markupMicros: null,
      })
    }
  }

  return {
    supplierSnapshots: siteId =>
      adminRead(
        () => {
          requireSite(state, siteId)
          // `filter` returns a new array, so sorting newest first does not reorder the state.
          return state.supplierSnapshots
            .filter(ofSite(siteId))
            .sort((a, b) => compareText(b.capturedAt, a.capturedAt))
        },
        { emptyValue: [] },
      ),

    previewSupplierPriceImport: (siteId, input) =>
      write(() =>
        atSite(siteId, site => {
          const isPublic = input.sourceType === 'new_api_public'
          const sourceUrl = isPublic ? publicPriceAddress(site, input.url) : null
          // Nothing is fetched here: the site's public list says what is known of it already.
          const rows = isPublic
            ? activeRows(state, site).map(projectSupplierPrice)
            : pastedPrices(site, input)
          const source = { sourceType: input.sourceType, sourceUrl }
          const expiresAt = new Date(clock.now() + PREVIEW_MS).toISOString()
          const preview = buildSupplierImportPreview(state, site, source, rows, expiresAt)
          // The rows are kept beside the preview because a commit sends only the id; what gets
          // stored is exactly what was previewed.
          state.supplierImportPreviews.set(preview.previewId, { preview, rows })
          return preview
        }),
      ),

    commitSupplierPriceImport: (siteId, input, key) =>
      writeOnce('admin.supplier-price-import.commit', key, { siteId, input }, () =>
        atSite(siteId, site => {
          const stored = requirePreview(siteId, input.previewId)
          const known = sameSnapshot(site, stored.preview.normalizedHash)
          // False only if the list matches the snapshot that is already active. An older snapshot
          // coming back gives `deduplicated` and `activated` both true. This must be read before
          // `activeSnapshotId` is overwritten below.
          const activated = !known || known.id !== site.activeSnapshotId
          const snapshot = known ?? storeSnapshot(site, stored)
          // Leaves one active snapshot per site. Comparing by identity works because `snapshot` is
          // the very object held in the state, whether found or just stored.
          for (const other of state.supplierSnapshots.filter(ofSite(siteId))) {
            other.active = other === snapshot
          }

          const now = nowText()
          // A success wipes the failure marks and renews `lastCheckedAt`, even if the prices were
          // the same as before.
          Object.assign(site, {
            activeSnapshotId: snapshot.id,
            lastCheckedAt: now,
            lastImportFailedAt: null,
            lastImportFailureCode: null,
            updatedAt: now,
          })
          suggestMappings(site, stored.rows)
          // Deleted last, so a commit that throws earlier leaves the preview usable until it
          // expires. Once committed, the id is no longer found.
          state.supplierImportPreviews.delete(input.previewId)
          return { snapshot, deduplicated: known !== undefined, activated, summary: stored.preview.summary }
        }),
      ),
  } satisfies Partial<QichuanApi['admin']>
}
