import type {
  ActiveModelStats,
  ActiveUserStats,
  AdminOverview,
  ModelFailureStats,
} from '../../../core/api/types'
import type { HomeFigures } from '../types'
import { demoTimeFromLoad } from './loadTime'

const overview: AdminOverview = {
  activeUsers24h: 3,
  newUsers24h: 1,
  requests24h: 1863,
  spentMicrounits24h: 216_540_000,
  upstreamCostMicrounits24h: null,
  errorRate24h: 0.0119,
  unhealthyChannels: null,
  singleSupplierModels: ['glm-5.2'],
  singleRouteModels: ['glm-5.2'],
  cashInflowMicrounits24h: 380_000_000,
  rechargeMicrounits24h: 412_000_000,
}

const FIRST = { userId: 'u-demo-01', memberNo: '00002', displayName: '内测用户 01' }
const SECOND = { userId: 'u-demo-02', memberNo: '00003', displayName: '内测用户 02' }
const THIRD = { userId: 'u-demo-03', memberNo: '00004', displayName: '内测用户 03' }

type TimeText = (minutes: number) => string

const userStats = (minutesAgo: TimeText): ActiveUserStats => ({
  windowHours: 24,
  totals: { users: 3, requests: 1863, spentMicrounits: 216_540_000, failed: 22, errorRate: 0.0119 },
  items: [
    {
      ...FIRST,
      email: 'guest01@example.com',
      userStatus: 'active',
      requests: 1211,
      succeeded: 1193,
      failed: 13,
      cancelled: 5,
      spentMicrounits: 142_380_000,
      errorRate: 0.0108,
      lastActiveAt: minutesAgo(12),
    },
    {
      ...SECOND,
      email: 'guest02@example.com',
      userStatus: 'active',
      requests: 512,
      succeeded: 504,
      failed: 6,
      cancelled: 2,
      spentMicrounits: 58_910_000,
      errorRate: 0.0118,
      lastActiveAt: minutesAgo(100),
    },
    {
      ...THIRD,
      email: 'guest03@example.com',
      userStatus: 'suspended',
      requests: 140,
      succeeded: 136,
      failed: 3,
      cancelled: 1,
      spentMicrounits: 15_250_000,
      errorRate: 0.0216,
      lastActiveAt: minutesAgo(653),
    },
  ],
})

const modelStats = (minutesAgo: TimeText): ActiveModelStats => ({
  windowHours: 24,
  totals: { models: 4, requests: 1863, spentMicrounits: 216_540_000, failed: 22, errorRate: 0.0119 },
  items: [
    {
      modelId: 'glm-5.2',
      displayName: 'GLM-5.2',
      requests: 720,
      succeeded: 708,
      failed: 9,
      cancelled: 3,
      spentMicrounits: 58_120_000,
      errorRate: 0.0126,
      lastUsedAt: minutesAgo(12),
      userCount: 2,
      users: [
        { ...FIRST, requests: 520 },
        { ...SECOND, requests: 200 },
      ],
    },
    {
      modelId: 'deepseek-v3.2',
      displayName: 'DeepSeek V3.2',
      requests: 692,
      succeeded: 683,
      failed: 5,
      cancelled: 4,
      spentMicrounits: 39_400_000,
      errorRate: 0.0073,
      lastUsedAt: minutesAgo(27),
      userCount: 3,
      users: [
        { ...FIRST, requests: 420 },
        { ...SECOND, requests: 180 },
        { ...THIRD, requests: 92 },
      ],
    },
    {
      modelId: 'nano-banana',
      displayName: 'Nano Banana',
      requests: 340,
      succeeded: 333,
      failed: 7,
      cancelled: 0,
      spentMicrounits: 99_900_000,
      errorRate: 0.0206,
      lastUsedAt: minutesAgo(100),
      userCount: 3,
      users: [
        { ...FIRST, requests: 200 },
        { ...SECOND, requests: 92 },
        { ...THIRD, requests: 48 },
      ],
    },
    {
      modelId: 'gpt-5.6-turbo',
      displayName: 'GPT-5.6 Turbo',
      requests: 111,
      succeeded: 109,
      failed: 1,
      cancelled: 1,
      spentMicrounits: 19_120_000,
      errorRate: 0.0091,
      lastUsedAt: minutesAgo(126),
      userCount: 2,
      users: [
        { ...FIRST, requests: 71 },
        { ...SECOND, requests: 40 },
      ],
    },
  ],
})

const modelFailures = (minutesAgo: TimeText): ModelFailureStats => ({
  windowHours: 24,
  totals: { models: 4, failed: 22, settled: 1855, errorRate: 0.0119 },
  items: [
    {
      modelId: 'glm-5.2',
      displayName: 'GLM-5.2',
      upstreamModel: 'glm-5.2',
      failed: 9,
      errorRate: 0.0126,
      lastFailedAt: minutesAgo(61),
      errorCodes: [
        { code: 'UPSTREAM_TIMEOUT', count: 6 },
        { code: 'UPSTREAM_ERROR', count: 3 },
      ],
    },
    {
      modelId: 'nano-banana',
      displayName: 'Nano Banana',
      upstreamModel: 'nano-banana-image',
      failed: 7,
      errorRate: 0.0206,
      lastFailedAt: minutesAgo(138),
      errorCodes: [
        { code: 'UPSTREAM_CONTENT_BLOCKED', count: 5 },
        { code: 'UPSTREAM_TIMEOUT', count: 2 },
      ],
    },
    {
      modelId: 'deepseek-v3.2',
      displayName: 'DeepSeek V3.2',
      upstreamModel: 'deepseek-chat',
      failed: 5,
      errorRate: 0.0073,
      lastFailedAt: minutesAgo(275),
      errorCodes: [
        { code: 'UPSTREAM_ERROR', count: 4 },
        { code: 'UNKNOWN', count: 1 },
      ],
    },
    {
      modelId: 'gpt-5.6-turbo',
      displayName: 'GPT-5.6 Turbo',
      upstreamModel: 'gpt-5.6-turbo',
      failed: 1,
      errorRate: 0.0091,
      lastFailedAt: minutesAgo(530),
      errorCodes: [{ code: 'UPSTREAM_ERROR', count: 1 }],
    },
  ],
})

/** The admin home's last 24 hours, which end at loading. All four tell of the same 1,863 requests. */
export function homeFigures(loadedAt: number): HomeFigures {
  const minutesAgo = (minutes: number) => demoTimeFromLoad(loadedAt, -minutes / 60)
  return {
    overview,
    activeUsers: userStats(minutesAgo),
    activeModels: modelStats(minutesAgo),
    errors: modelFailures(minutesAgo),
  }
}
