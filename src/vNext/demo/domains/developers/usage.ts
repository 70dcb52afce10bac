/*
 * Answers questions about usage from two separate sources. The list and the month's summary are
 * worked out from the records in `state.usage`, while the overview and the figures by day, model
 * and key come from helpers that are given the clock's time. The two therefore needn't add up to
 * each other. Each answer passes through `read`, which also gets the value to show for an empty
 * account, except in `summary`, which handles that scenario itself.
 */
import type { QichuanApi } from '../../../core/api/QichuanApi'
import type { UsageSummary } from '../../../core/api/types'
import type { DemoContext } from '../../engine/context'
import { EMPTY_PAGE, pageByOffset } from '../../engine/paging'
import {
  clampUsageDays,
  demoUsageByKey,
  demoUsageByModel,
  demoUsageDays,
  demoUsageOverview,
  emptyUsageDays,
  emptyUsageOverview,
} from '../../shared/usageFigures'
import { DEV_MACHINE_KEY_ID } from '../../state/seeds/keys'
import type { DemoState } from '../../state/types'

/** The key that the made-up figures speak of, whatever became of it. */
const FIGURES_KEY = { id: DEV_MACHINE_KEY_ID, name: '我的开发机' }

export const countActiveKeys = ({ apiKeys }: DemoState) =>
  apiKeys.filter(({ status }) => status === 'active').length

/** The requests of this visit one by one, and made-up figures of the days before. */
export function usageOperations({ state, clock, nowText, read }: DemoContext) {
  function summaryOfMonth(): UsageSummary {
    const now = new Date(clock.now())
    // The month starts at local midnight, but is reported in UTC: eight hours ahead of it, 1
    // August becomes 16:00 on 31 July.
    const since = new Date(now.getFullYear(), now.getMonth(), 1)
    // Times are compared as numbers, and a record made exactly at the start of the month counts.
    const records = state.usage.filter(({ createdAt }) => Date.parse(createdAt) >= since.getTime())
    const sum = (field: 'costMicrounits' | 'inputTokens' | 'outputTokens') =>
      records.reduce((total, record) => total + record[field], 0)
    return {
      since: since.toISOString(),
      requests: records.length,
      costMicrounits: sum('costMicrounits'),
      inputTokens: sum('inputTokens'),
      outputTokens: sum('outputTokens'),
    }
  }

  return {
    list: query =>
      read(
        () => {
          // A filter that is missing or blank lets everything through; when both are set, a record
          // must match both.
          const records = state.usage.filter(
            ({ model, apiKeyId }) =>
              (!query?.model || model === query.model) && (!query?.apiKeyId || apiKeyId === query.apiKeyId),
          )
          // Paging comes before the mapping below, so names are looked up for the records of this
          // page alone.
          const { items, nextCursor } = pageByOffset(records, query, 10)
          const { id, memberNo, displayName, email } = state.me
          const user = { id, memberNo: memberNo ?? '00007', name: displayName || email }
          // The present catalogue's name wins, then the name kept on the record, then the bare
          // model id, so a record keeps a label after its model has gone.
          return {
            items: items.map(record => ({
              ...record,
              user,
              modelDisplayName:
                state.models.find(model => model.id === record.model)?.displayName ??
                record.modelDisplayName ??
                record.model,
            })),
            nextCursor,
          }
        },
        { emptyValue: EMPTY_PAGE },
      ),

    summary: () =>
      read(scenario => {
        const summary = summaryOfMonth()
        // The empty answer keeps the real start of the month, which is why the summary is computed
        // in either case.
        return scenario === 'empty'
          ? { since: summary.since, requests: 0, costMicrounits: 0, inputTokens: 0, outputTokens: 0 }
          : summary
      }),

    overview: () =>
      read(() => demoUsageOverview(countActiveKeys(state), clock.now()), {
        emptyValue: emptyUsageOverview(nowText()),
      }),

    // The same clamped number of days goes into both values, so an empty chart covers the same
    // span as a filled one.
    daily: days =>
      read(() => demoUsageDays(clampUsageDays(days), clock.now()), {
        emptyValue: emptyUsageDays(clampUsageDays(days), clock.now()),
      }),

    byModel: days =>
      read(() => demoUsageByModel(clampUsageDays(days), clock.now()), { emptyValue: { items: [] } }),

    byKey: days =>
      read(() => demoUsageByKey(clampUsageDays(days), FIGURES_KEY, clock.now()), {
        emptyValue: { items: [] },
      }),
  } satisfies QichuanApi['usage']
}
