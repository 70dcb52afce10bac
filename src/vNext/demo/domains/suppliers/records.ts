import type { SupplierSite, SupplierTopupPlan } from '../../../core/api/types'
import { API_ERROR_CODES } from '../../../core/errors'
import { notFoundError, refusal } from '../../engine/errors'
import { randomUuid } from '../../engine/ids'
import type { DemoState } from '../../state/types'

/** How long an administrator may look at a preview before committing it. */
export const PREVIEW_MS = 30 * 60_000

export function requireSite({ supplierSites }: DemoState, siteId: string): SupplierSite {
  const site = supplierSites.find(({ id }) => id === siteId)
  if (!site) throw notFoundError('上游站点')
  return site
}

export const ofSite =
  (siteId: string) =>
  (record: { readonly siteId: string }): boolean =>
    record.siteId === siteId

/** The id that was sent, or a new one. */
export function newRecordId(
  records: readonly { readonly id: string }[],
  sent: string | undefined,
  prefix: string,
): string {
  const id = sent?.trim() || `${prefix}-${randomUuid()}`
  if (records.some(record => record.id === id)) {
    throw refusal(409, API_ERROR_CODES.CONFLICT, `ID ${id} 已被使用`)
  }
  return id
}

export const isTopupPlanActive = (
  { archivedAt, validFrom, validTo }: SupplierTopupPlan,
  time: number,
): boolean =>
  archivedAt === null &&
  (!validFrom || Date.parse(validFrom) <= time) &&
  (!validTo || Date.parse(validTo) > time)

export const defaultTopupPlan = ({ supplierTopupPlans }: DemoState, siteId: string) =>
  supplierTopupPlans.find(plan => plan.siteId === siteId && plan.isDefault && plan.archivedAt === null) ??
  null

/** Whether the id has "latest" as one of its parts, and so means another model from time to time. */
export const isDynamicAlias = (externalModelId: string): boolean =>
  /(^|[-_/])latest($|[-_/])/i.test(externalModelId)
