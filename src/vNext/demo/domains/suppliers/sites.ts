/*
 * Lists, creates and updates the supplier sites, each write going through writeOnce with the
 * caller's key. checkSite serves both writes and runs before anything is stored, so a refused
 * request leaves the state as it was. The snapshot, check time and import failure fields start out
 * null and cannot be set through either write.
 */
import type { QichuanApi } from '../../../core/api/QichuanApi'
import type { SupplierSite, SupplierSitePatch } from '../../../core/api/types'
import type { DemoContext } from '../../engine/context'
import { notFoundError } from '../../engine/errors'
import { patched } from '../../shared/patches'
import { textOrNull } from '../../shared/textOrNull'
import { supplierInputError } from './amounts'
import { newRecordId, requireSite } from './records'

const DEFAULT_RATIO_BASE = 2_000_000
const DEFAULT_STALE_HOURS = 168

const isPositive = (value: number) => Number.isSafeInteger(value) && value > 0

/** Fields that are left out are in order. */
function checkSite({
  name,
  ratioBaseMicrounitsPerMillionTokens = DEFAULT_RATIO_BASE,
  staleAfterHours = DEFAULT_STALE_HOURS,
}: SupplierSitePatch): void {
  if (name?.trim() === '') throw supplierInputError('站点名称不能为空')
  if (!isPositive(ratioBaseMicrounitsPerMillionTokens)) {
    throw supplierInputError('New API 基准额度必须是正安全整数')
  }
  if (!isPositive(staleAfterHours)) throw supplierInputError('过期阈值必须是正整数小时')
}

/**
 * Keeps undefined apart from null: a field left out of the patch must stay distinct from one that
 * was sent to be cleared.
 */
const sentText = (text: string | null | undefined) => (text === undefined ? undefined : textOrNull(text))

/** The stations that sell model requests for credit of their own. */
export function createSiteOperations({ state, nowText, adminRead, writeOnce }: DemoContext) {
  return {
    supplierSites: () => adminRead(() => state.supplierSites, { emptyValue: [] }),

    createSupplierSite: (input, key) =>
      writeOnce('admin.supplier-site.create', key, input, () => {
        // checkSite lets a missing name pass, as an update may omit it. Turning it into an empty
        // string makes creation refuse it.
        checkSite({ ...input, name: input.name ?? '' })
        const now = nowText()
        // A new site has no sync group, since a group can only be created for a site that already
        // exists.
        const site: SupplierSite = {
          id: newRecordId(state.supplierSites, input.id, 'supplier-site'),
          name: input.name.trim(),
          baseUrl: textOrNull(input.baseUrl),
          adapterType: input.adapterType ?? 'manual',
          unitLabel: textOrNull(input.unitLabel) ?? '额度',
          unitSymbol: textOrNull(input.unitSymbol) ?? '点',
          ratioBaseMicrounitsPerMillionTokens:
            input.ratioBaseMicrounitsPerMillionTokens ?? DEFAULT_RATIO_BASE,
          staleAfterHours: input.staleAfterHours ?? DEFAULT_STALE_HOURS,
          enabled: input.enabled ?? true,
          notes: textOrNull(input.notes),
          lastCheckedAt: null,
          lastImportFailedAt: null,
          lastImportFailureCode: null,
          activeSnapshotId: null,
          syncGroupExternalId: null,
          createdAt: now,
          updatedAt: now,
        }
        state.supplierSites.push(site)
        return site
      }),

    updateSupplierSite: (siteId, input, key) =>
      writeOnce('admin.supplier-site.update', key, { siteId, input }, () => {
        const site = requireSite(state, siteId)
        checkSite(input)
        const syncGroupExternalId = sentText(input.syncGroupExternalId)
        // Only a group of this very site that is not archived can be chosen. The result matters
        // just when an id was sent; clearing the setting needs no group.
        const isKnownGroup = state.supplierSiteGroups.some(
          group =>
            group.siteId === siteId && group.externalId === syncGroupExternalId && group.archivedAt === null,
        )
        if (syncGroupExternalId && !isKnownGroup) throw notFoundError('同步分组')

        // The fields are listed one by one, so other keys in the input, such as an id or a
        // snapshot, never reach the stored site.
        const change = {
          name: input.name?.trim(),
          baseUrl: sentText(input.baseUrl),
          adapterType: input.adapterType,
          unitLabel: input.unitLabel?.trim(),
          unitSymbol: input.unitSymbol?.trim(),
          ratioBaseMicrounitsPerMillionTokens: input.ratioBaseMicrounitsPerMillionTokens,
          staleAfterHours: input.staleAfterHours,
          enabled: input.enabled,
          notes: sentText(input.notes),
          syncGroupExternalId,
          updatedAt: nowText(),
        }
        return Object.assign(site, patched(site, change))
      }),
  } satisfies Partial<QichuanApi['admin']>
}
