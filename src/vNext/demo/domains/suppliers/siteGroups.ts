/*
 * Lists, creates and updates the price groups of a site. Reads go through adminRead, and writes
 * through writeOnce with the caller's key and input. Within one site an external id belongs to a
 * single group, because prices and the sync setting refer to groups by that id. Each write
 * finishes its checks before it touches the stored groups.
 */
import type { QichuanApi } from '../../../core/api/QichuanApi'
import type { SupplierSiteGroup } from '../../../core/api/types'
import type { DemoContext } from '../../engine/context'
import { notFoundError, refusal } from '../../engine/errors'
import { patched } from '../../shared/patches'
import { PLAIN_MULTIPLIER } from '../../shared/prices'
import { textOrNull } from '../../shared/textOrNull'
import { positiveSafeInt } from './amounts'
import { newRecordId, ofSite, requireSite } from './records'

const checkedMultiplier = (value: number) => positiveSafeInt(value, 'multiplierMicros', '分组倍率必须大于 0')

/** The price groups of the stations. */
export function createSiteGroupOperations({ state, nowText, adminRead, writeOnce }: DemoContext) {
  // An update passes its own groupId so that keeping the same external id is no conflict. Archived
  // groups still hold theirs, and other sites may use the same one.
  function checkExternalId(siteId: string, externalId: string, groupId?: string): void {
    const isTaken = state.supplierSiteGroups.some(
      group => group.siteId === siteId && group.externalId === externalId && group.id !== groupId,
    )
    if (isTaken) throw refusal(409, 'SUPPLIER_GROUP_TAKEN', '该站点分组 ID 已存在')
  }

  return {
    supplierSiteGroups: siteId =>
      adminRead(
        () => {
          requireSite(state, siteId)
          return state.supplierSiteGroups.filter(ofSite(siteId))
        },
        { emptyValue: [] },
      ),

    createSupplierSiteGroup: (siteId, input, key) =>
      writeOnce('admin.supplier-group.create', key, { siteId, input }, () => {
        requireSite(state, siteId)
        const externalId = input.externalId.trim()
        checkExternalId(siteId, externalId)
        const multiplierMicros = checkedMultiplier(input.multiplierMicros ?? PLAIN_MULTIPLIER)
        const now = nowText()
        const group: SupplierSiteGroup = {
          id: newRecordId(state.supplierSiteGroups, input.id, 'supplier-group'),
          siteId,
          externalId,
          name: textOrNull(input.name) ?? externalId,
          multiplierMicros,
          eligible: input.eligible ?? true,
          archivedAt: null,
          createdAt: now,
          updatedAt: now,
        }
        state.supplierSiteGroups.push(group)
        return group
      }),

    updateSupplierSiteGroup: (siteId, groupId, input, key) =>
      writeOnce('admin.supplier-group.update', key, { siteId, groupId, input }, () => {
        // The group must belong to the site in the call, so an id from another site counts as not
        // found.
        const group = state.supplierSiteGroups.find(other => other.id === groupId && other.siteId === siteId)
        if (!group) throw notFoundError('站点分组')
        const externalId = textOrNull(input.externalId) ?? group.externalId
        checkExternalId(siteId, externalId, groupId)
        const merged = patched(group, input)
        const multiplierMicros = checkedMultiplier(merged.multiplierMicros)
        const name = textOrNull(input.name) ?? group.name
        // The checked values come after merged on purpose: they replace the raw text and number
        // that the patch brought in.
        return Object.assign(group, merged, { externalId, name, multiplierMicros, updatedAt: nowText() })
      }),
  } satisfies Partial<QichuanApi['admin']>
}
