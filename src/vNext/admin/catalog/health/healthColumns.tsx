/*
 * Defines the columns of the health table, in the order in which they are drawn. Each cell takes a
 * watched model and uses the same chips and texts as the card, so the two views agree. Admins get
 * one more column at the end for the probe action; the table has to be given the matching actions
 * along with it.
 */
import { formatCount, NO_VALUE } from '../../../shell/kit/format'
import { ACTIONS_COLUMN, type Column } from '../../../shell/kit/ui'
import { ConditionalFallbackNote } from '../rules/ConditionalFallbackNote'
import { SupplyRiskChip } from '../rules/SupplyRiskChip'
import type { WatchedModel } from './channels'
import {
  ChannelChips,
  HealthShelfChip,
  HealthStatusChip,
  LastError,
  MaintenanceCountChip,
} from './HealthChips'
import { healthStatusChip } from './healthTables'
import { durationText, healthRelativeTime, rateText } from './healthTexts'

/**
 * Kept outside the components so that the arrays stay the same between renders. Labels are text
 * keys.
 */
const HEALTH_COLUMNS: readonly Column<WatchedModel>[] = [
  {
    id: 'model',
    label: '模型',
    place: 'title',
    // The catalogue entry is undefined for operators, so the fallback note must cope without one.
    cell: ({ item, model }) => (
      <>
        <b title={item.modelId}>{item.displayName}</b>
        {item.upstreamModel && <small className="qc-admin-code">{item.upstreamModel}</small>}
        <div className="qc-admin-tags">
          <HealthShelfChip item={item} small />
          <SupplyRiskChip m={item} small />
        </div>
        <ConditionalFallbackNote fallback={model?.conditionalFallback} />
      </>
    ),
  },
  {
    id: 'status',
    label: '状态',
    cell: ({ item }) => (
      <>
        <HealthStatusChip item={item} />
        <div className="qc-admin-tags">
          <MaintenanceCountChip count={item.maintenanceCount} />
        </div>
      </>
    ),
  },
  {
    id: 'rate',
    label: '成功率',
    numeric: true,
    // The rate is coloured by the status of the model, not by a threshold on the number. Null
    // leaves the table to draw its own dash, without the colour.
    cell: ({ item }) =>
      item.successRate === null ? null : (
        <b className={`is-${healthStatusChip(item.status).tone}`}>{rateText(item)}</b>
      ),
  },
  {
    id: 'duration',
    label: '平均耗时',
    numeric: true,
    // The table has a dash of its own.
    cell: ({ item }) => {
      const text = durationText(item.avgDurationMs)
      return text === NO_VALUE ? null : text
    },
  },
  { id: 'settled', label: '已结算', numeric: true, cell: ({ item }) => formatCount(item.settled) },
  {
    id: 'channels',
    label: '渠道',
    wrap: true,
    // An empty list gives false, not an empty box.
    cell: ({ channels }) =>
      channels.length > 0 && (
        <div className="qc-admin-tags">
          <ChannelChips channels={channels} />
        </div>
      ),
  },
  {
    id: 'last',
    label: '最后请求',
    // The code of the last error stands beside the time of the last request, though the error may
    // be older; its own time shows on hover.
    cell: ({ item }) => (
      <>
        {healthRelativeTime(item.lastRequestAt)}
        <LastError item={item} />
      </>
    ),
  },
]

/** Their heading is a name for screen readers alone. */
const PROBE_COLUMN: Column<WatchedModel> = { ...ACTIONS_COLUMN, label: '' }

/** For those who may probe, and for those who only look. */
export const healthColumns = { admin: [...HEALTH_COLUMNS, PROBE_COLUMN], operator: HEALTH_COLUMNS }
