/*
 * Produces the model health report from a fixed list of models and manages the settings of the
 * automatic probe. healthItem lays out a model's requests backwards from the current time and
 * derives counts, rates and averages from them; the report then sums the items. Nothing is random,
 * so the same clock time gives the same requests. The probe settings live in an imported object
 * outside the demo state, so all API instances share them.
 */
import type { QichuanApi } from '../../../core/api/QichuanApi'
import type { AutoProbeSettings, ModelHealthItem, ModelHealthStatus } from '../../../core/api/types'
import type { DemoContext } from '../../engine/context'
import { HOUR_MS } from '../../engine/days'
import { refusal } from '../../engine/errors'
import { autoProbeResults, autoProbeSettings } from '../../shared/autoProbe'

const MINUTE_MS = 60_000
/**
 * The busiest models have 40 requests, and 40 × 90 s is exactly the default window of 60 minutes.
 */
const REQUEST_EVERY_MS = 90_000
/**
 * A disabled channel is recognised by this ending of its name, so the mark has to come last.
 */
const DISABLED_MARK = '（已停用）'
const MAIN_CHANNEL = '主渠道甲'
const SPARE_CHANNEL = '备用渠道乙'

/**
 * What is written by hand for a model. Its status belongs here too: it is not worked out from the
 * failures, so the two must be kept in keeping with each other.
 */
type Watched = Pick<
  ModelHealthItem,
  'modelId' | 'displayName' | 'upstreamModel' | 'channels' | 'status' | 'shelfStatus'
> & {
  requests: number
  /** Every so many requests one fails. */
  failsEvery?: number
  /**
   * The least time a request takes; each one adds 0 to 899 ms to it.
   */
  durationMs: number
  /**
   * Adds the record of an automatic move to maintenance two hours ago.
   */
  maintainedBySentinel?: true
}

/**
 * The report keeps this order.
 */
const WATCHED_MODELS: readonly Watched[] = [
  {
    modelId: 'm-bad',
    displayName: 'DeepSeek V4 Pro',
    upstreamModel: 'deepseek-v4-pro',
    channels: [SPARE_CHANNEL],
    status: 'failing',
    shelfStatus: 'maintenance',
    requests: 24,
    failsEvery: 2,
    durationMs: 2200,
    maintainedBySentinel: true,
  },
  {
    modelId: 'm-warn',
    displayName: '克劳德旗舰',
    upstreamModel: 'claude-flagship',
    channels: [MAIN_CHANNEL, `${SPARE_CHANNEL}${DISABLED_MARK}`],
    status: 'unstable',
    shelfStatus: 'degraded',
    requests: 40,
    failsEvery: 7,
    durationMs: 1500,
  },
  {
    modelId: 'm-ok',
    displayName: '智谱 GLM',
    upstreamModel: 'glm-4.6',
    channels: [MAIN_CHANNEL],
    status: 'healthy',
    shelfStatus: 'available',
    requests: 40,
    durationMs: 700,
  },
  {
    modelId: 'm-ok2',
    displayName: '通义千问',
    upstreamModel: 'qwen3-max',
    channels: [MAIN_CHANNEL],
    status: 'healthy',
    shelfStatus: 'available',
    requests: 18,
    durationMs: 900,
  },
  {
    modelId: 'm-idle',
    displayName: 'Kimi K2.6',
    upstreamModel: 'kimi-k2.6',
    channels: [SPARE_CHANNEL],
    status: 'idle',
    shelfStatus: 'available',
    requests: 0,
    durationMs: 0,
  },
]

function healthItem(watched: Watched, now: number): ModelHealthItem {
  // The inputs of the calculation are split off so that the spread below copies only real item
  // fields.
  const { requests, failsEvery, durationMs, maintainedBySentinel, ...model } = watched
  const timeText = (time: number) => new Date(time).toISOString()
  // Index 0 is the oldest request and the last one lies 90 s before now. With failsEvery 7, the
  // 7th, 14th, 21st, 28th and 35th of 40 fail, leaving a success rate of 35 / 40 = 0.875. The
  // remainder spreads the durations in a fixed pattern: 0, 137, 274 and so on, starting over below
  // 900.
  const recent = Array.from({ length: requests }, (_, index) => ({
    ok: failsEvery === undefined || (index + 1) % failsEvery !== 0,
    at: timeText(now - (requests - index) * REQUEST_EVERY_MS),
    durationMs: durationMs + ((index * 137) % 900),
  }))
  const succeeded = recent.filter(({ ok }) => ok)
  // The list runs from old to new, so the last match is the latest failure.
  const lastFailure = recent.findLast(({ ok }) => !ok)
  const enabledRouteCount = model.channels.filter(name => !name.endsWith(DISABLED_MARK)).length
  // Every request counts as settled. Without requests the rate, the average and the last time are
  // null, which avoids dividing by zero and tells "no data" from "all failed".
  return {
    ...model,
    total: requests,
    settled: requests,
    succeeded: succeeded.length,
    failed: requests - succeeded.length,
    maintenanceCount: 0,
    cancelled: 0,
    successRate: requests > 0 ? succeeded.length / requests : null,
    avgDurationMs:
      succeeded.length > 0
        ? Math.round(succeeded.reduce((sum, request) => sum + request.durationMs, 0) / succeeded.length)
        : null,
    lastRequestAt: recent.at(-1)?.at ?? null,
    lastError: lastFailure ? { code: 'UPSTREAM_TIMEOUT', at: lastFailure.at } : null,
    recent,
    enabledRouteCount,
    singleRoute: enabledRouteCount <= 1,
    ...(maintainedBySentinel && {
      lastStatusChange: {
        action: 'model.auto_maintain',
        at: timeText(now - 2 * HOUR_MS),
        source: 'model-watch',
        note: '模型级哨兵连红2轮自动转维护',
        from: 'available',
        to: 'maintenance',
      },
    }),
  }
}

/**
 * Returns a fresh copy, so changing an answer does not change the shared settings.
 */
const autoProbe = (): AutoProbeSettings => ({ ...autoProbeSettings, channels: autoProbeResults() })

/** The watch over the models' answers: a fixed picture that moves along with the clock. */
export function createModelHealthOperations({ clock, nowText, adminRead }: DemoContext) {
  return {
    // The window moves only the since time; the requests are the same for any length.
    modelHealth: (windowMinutes = 60) =>
      adminRead(() => {
        // Read once, so that the request times of all models refer to the same moment.
        const now = clock.now()
        const items = WATCHED_MODELS.map(watched => healthItem(watched, now))
        const count = (status: ModelHealthStatus) => items.filter(item => item.status === status).length
        return {
          windowMinutes,
          since: new Date(now - windowMinutes * MINUTE_MS).toISOString(),
          generatedAt: nowText(),
          totals: {
            models: items.length,
            healthy: count('healthy'),
            unstable: count('unstable'),
            failing: count('failing'),
            idle: count('idle'),
            requests: items.reduce((sum, { total }) => sum + total, 0),
            failed: items.reduce((sum, { failed }) => sum + failed, 0),
          },
          autoProbe: autoProbe(),
          items,
        }
      }),

    setModelHealthAutoProbe: ({ enabled, intervalMinutes, timeoutRetry }) =>
      adminRead(() => {
        // Checked before the assignment, so a refused call leaves the settings as they were.
        if (timeoutRetry !== undefined && typeof timeoutRetry !== 'boolean') {
          throw refusal(400, 'INVALID_AUTO_PROBE', 'timeoutRetry 必须是布尔值（true=超时同轮补一针）')
        }
        // Turning it on sweeps at once.
        const isTurnedOn = enabled && !autoProbeSettings.enabled
        // The shared object is changed in place so that its other users see the new values.
        // Whether the probe was just turned on had to be decided above, while the old enabled
        // value was still there. A missing timeoutRetry keeps the former choice.
        Object.assign(autoProbeSettings, {
          enabled,
          intervalMinutes,
          lastSweepAt: isTurnedOn ? nowText() : autoProbeSettings.lastSweepAt,
          timeoutRetry: timeoutRetry ?? autoProbeSettings.timeoutRetry,
        })
        return autoProbe()
      }),

    // Gives the same single success for any model id, without looking the model up.
    probeModelHealth: modelId =>
      adminRead(() => ({
        modelId,
        upstreamModel: modelId,
        skippedDisabled: 1,
        items: [
          {
            channelId: 1,
            channelName: MAIN_CHANNEL,
            enabled: true,
            success: true,
            latencyMs: 860,
            message: null,
          },
        ],
      })),
  } satisfies Partial<QichuanApi['admin']>
}
