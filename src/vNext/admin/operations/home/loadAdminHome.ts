import type { QichuanApi } from '../../../core/api/QichuanApi'
import type { AdminModel, AdminOverview, OpsAlert, RechargeCodeBatch } from '../../../core/api/types'

/** What the home shows. Operators get the overview alone; the lists are empty for them. */
export interface AdminHome {
  readonly overview: AdminOverview
  readonly models: readonly AdminModel[]
  readonly batches: readonly RechargeCodeBatch[]
  /** The open ones. */
  readonly opsAlerts: readonly OpsAlert[]
  /** The alerts could not be read: that there are none says nothing. */
  readonly areAlertsUnknown: boolean
  readonly isAdmin: boolean
}

export async function loadAdminHome(admin: QichuanApi['admin'], isAdmin: boolean): Promise<AdminHome> {
  if (!isAdmin) {
    const overview = await admin.overview()
    return { overview, models: [], batches: [], opsAlerts: [], areAlertsUnknown: false, isAdmin }
  }
  const [overview, models, { items: batches }, alerts] = await Promise.all([
    admin.overview(),
    admin.models(),
    admin.rechargeCodeBatches(),
    // The figures are worth showing without them.
    admin.opsAlerts().catch(() => null),
  ])
  const opsAlerts = alerts?.items.filter(({ status }) => status === 'open') ?? []
  return { overview, models, batches, opsAlerts, areAlertsUnknown: alerts === null, isAdmin }
}
