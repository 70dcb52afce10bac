/*
 * Lists and edits the links between a site's external models and the models of the catalogue. Site
 * and external model id together identify a mapping, so an update overwrites the one that exists
 * and adds one otherwise. Naming a model confirms the link, and passing null clears it while the
 * mapping itself stays.
 */
import type { QichuanApi } from '../../../core/api/QichuanApi'
import type { SupplierModelMapping } from '../../../core/api/types'
import type { DemoContext } from '../../engine/context'
import { notFoundError } from '../../engine/errors'
import type { DemoState } from '../../state/types'
import { optionalSafeInt } from './amounts'
import { isDynamicAlias, ofSite, requireSite } from './records'

/**
 * Used only when neither the input nor the stored mapping has a confidence.
 */
const SURE = 1_000_000

/** A mapping with the names that its site and its model have now. */
function mappingView(state: DemoState, mapping: SupplierModelMapping): SupplierModelMapping {
  // The names saved in the mapping are the fallback for a site or model that can no longer be
  // found. The result is a new object, so the stored names stay as they were.
  const site = state.supplierSites.find(({ id }) => id === mapping.siteId)
  const model = state.models.find(({ id }) => id === mapping.canonicalModelId)
  return {
    ...mapping,
    siteName: site?.name ?? mapping.siteName,
    canonicalModelDisplayName: model?.displayName ?? mapping.canonicalModelDisplayName,
  }
}

/** Which model of the catalogue a station's model is. */
export function createMappingOperations({ state, nowText, adminRead, writeOnce }: DemoContext) {
  return {
    supplierModelMappings: siteId =>
      adminRead(
        () =>
          state.supplierModelMappings
            .filter(siteId ? ofSite(siteId) : () => true)
            .map(mapping => mappingView(state, mapping)),
        { emptyValue: [] },
      ),

    updateSupplierModelMapping: (input, key) =>
      writeOnce('admin.supplier-model-mapping.update', key, input, () => {
        const { siteId, externalModelId, canonicalModelId } = input
        const site = requireSite(state, siteId)
        const model = state.models.find(({ id }) => id === canonicalModelId)
        // Null is a valid request to clear the link; only an id that matches no model is refused.
        if (canonicalModelId !== null && !model) throw notFoundError('统一模型')

        const stored = state.supplierModelMappings.find(
          mapping => mapping.siteId === siteId && mapping.externalModelId === externalModelId,
        )
        // Input wins over the stored value, which wins over the default. Confirming a suggestion
        // without further values therefore keeps `suggested` and its confidence and just sets
        // `confirmedAt`; after a clearing, the stored nulls lead back to `manual` and `SURE`.
        const match = model
          ? {
              canonicalModelId: model.id,
              canonicalModelDisplayName: model.displayName,
              matchMethod: input.matchMethod ?? stored?.matchMethod ?? 'manual',
              confidenceMicros: input.confidenceMicros ?? stored?.confidenceMicros ?? SURE,
              confirmedAt: nowText(),
            }
          : {
              canonicalModelId: null,
              canonicalModelDisplayName: null,
              matchMethod: null,
              confidenceMicros: null,
              confirmedAt: null,
            }
        // An undefined markup keeps the stored one, while null or blank text removes it. A bad
        // figure throws here, before anything is written.
        const saved: SupplierModelMapping = {
          siteId,
          siteName: site.name,
          externalModelId,
          ...match,
          dynamicAlias: isDynamicAlias(externalModelId),
          markupMicros:
            input.markupMicros === undefined
              ? (stored?.markupMicros ?? null)
              : optionalSafeInt(input.markupMicros, 'markupMicros'),
        }
        // Updates the stored object in place, so the mapping keeps its position in the list.
        if (stored) return Object.assign(stored, saved)
        state.supplierModelMappings.push(saved)
        return saved
      }),
  } satisfies Partial<QichuanApi['admin']>
}
