/*
 * Answers the operators' record lists: ledger, usage, anomalies and audit log, each filtered from
 * its array in `state`, sorted newest first and then cut into pages. Conditions within a list are
 * joined with "and". The alerts come back whole, and resolving one is the single change made here.
 */
import type { QichuanApi } from '../../../core/api/QichuanApi'
import type { DemoContext } from '../../engine/context'
import { refusal } from '../../engine/errors'
import { EMPTY_PAGE, newestFirst, pageByOffset } from '../../engine/paging'
import { isChosen, madeWithin, textSearch } from '../../shared/filters'

const PAGE_SIZE = 10

/** What happened: money, requests, failures, the operators' own doings, and the alerts. */
export function recordOperations({ state, nowText, write, adminRead }: DemoContext) {
  return {
    ledger: query =>
      adminRead(
        () => {
          // A blank id counts as no id and gives the ledger of all users.
          const userId = query?.userId?.trim()
          const owner = state.adminUsers.find(({ id }) => id === userId)
          // An id that belongs to nobody is refused, so it cannot be mistaken for a user without
          // entries.
          if (userId && !owner) {
            throw refusal(404, 'USER_NOT_FOUND', '该用户不存在（可能已被删除），请回用户列表重新进入')
          }
          const isInTime = madeWithin(query ?? {})
          const matches = textSearch(query?.query)
          // An entry may have no user; it then drops out as soon as an owner is chosen.
          const entries = state.adminLedger.filter(
            entry =>
              isInTime(entry) &&
              isChosen(query?.type, entry.type) &&
              (!owner || entry.user?.id === owner.id) &&
              matches(entry.user?.email, entry.user?.displayName),
          )
          const page = pageByOffset(newestFirst(entries), query, PAGE_SIZE)
          // `filterUser` is added only when one user was asked for. The balance comes from that
          // user's wallet as it is now, not from the entries, so time and type filters do not
          // alter it.
          if (!owner) return page
          const { id, email, displayName, wallet } = owner
          const balanceMicrounits = wallet.availableMicrounits
          return { ...page, filterUser: { id, email, displayName, balanceMicrounits } }
        },
        { emptyValue: EMPTY_PAGE },
      ),

    usage: query =>
      adminRead(
        () => {
          const matches = textSearch(query?.query)
          // Unlike the ledger, this does not look the user id up, so an unknown one raises no
          // error.
          const records = state.adminUsage.filter(
            ({ user, status, source }) =>
              isChosen(query?.userId, user.id) &&
              isChosen(query?.status, status) &&
              isChosen(query?.source, source) &&
              matches(user.email, user.displayName),
          )
          return pageByOffset(newestFirst(records), query, PAGE_SIZE)
        },
        { emptyValue: EMPTY_PAGE },
      ),

    anomalies: query =>
      adminRead(
        () => {
          const matches = textSearch(query?.query)
          // The search also covers the user's id and member number, which the usage search does
          // not.
          const anomalies = state.anomalies.filter(
            ({ user, source }) =>
              isChosen(query?.source, source) &&
              matches(user.id, user.email, user.displayName, user.memberNo),
          )
          return pageByOffset(newestFirst(anomalies), query, PAGE_SIZE)
        },
        { emptyValue: EMPTY_PAGE },
      ),

    auditLogs: query =>
      adminRead(
        () => {
          // Only the action narrows this list; search text in the query is not read.
          const entries = state.auditLogs.filter(({ action }) => isChosen(query?.action, action))
          return pageByOffset(newestFirst(entries), query, PAGE_SIZE)
        },
        { emptyValue: EMPTY_PAGE },
      ),

    // No paging or sorting: resolved alerts stay in the list, in stored order.
    opsAlerts: () => adminRead(() => ({ items: state.opsAlerts }), { emptyValue: { items: [] } }),

    resolveOpsAlert: alertId =>
      write(() => {
        const alert = state.opsAlerts.find(({ id }) => id === alertId)
        if (!alert) throw refusal(404, 'OPS_ALERT_NOT_FOUND', '警报不存在')
        // Resolving twice returns the alert untouched, so the time of the first resolution is
        // kept.
        if (alert.status === 'resolved') return alert
        // Read once, so that `resolvedAt` and `updatedAt` are equal.
        const now = nowText()
        const resolved = { ...alert, status: 'resolved', resolvedAt: now, updatedAt: now } as const
        // Comparing by identity works because `alert` was taken from this same array.
        state.opsAlerts = state.opsAlerts.map(known => (known === alert ? resolved : known))
        return resolved
      }),
  } satisfies Partial<QichuanApi['admin']>
}
