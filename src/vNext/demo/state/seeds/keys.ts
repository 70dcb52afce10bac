import type { ApiKey } from '../../../core/api/types'
import { randomCode } from '../../engine/ids'
import type { KeysSlice } from '../types'

/** The key "我的开发机", made when secrets were not kept yet. */
export const DEV_MACHINE_KEY_ID = '4e8d1b97-c063-4fa2-9b75-20d6e3f8a51c'

export const API_KEY_PREFIX = 'qc_live_'

const PLAIN_KEY = {
  allowedModels: [],
  rpmLimit: 60,
  modelGroupId: null,
  modelGroup: null,
  allowedIps: [],
  expiresAt: null,
} satisfies Partial<ApiKey>

export const demoApiKeys: readonly ApiKey[] = [
  {
    ...PLAIN_KEY,
    id: DEV_MACHINE_KEY_ID,
    name: '我的开发机',
    prefix: `${API_KEY_PREFIX}7F2A`,
    suffix: '91KD',
    status: 'active',
    totalLimitMicrounits: 50_000_000,
    dailyLimitMicrounits: 5_000_000,
    spentMicrounits: 8_600_000,
    todaySpentMicrounits: 1_200_000,
    requestCount: 57,
    createdAt: '2026-07-10T14:20:00+08:00',
    lastUsedAt: '2026-07-13T08:31:00+08:00',
  },
  {
    ...PLAIN_KEY,
    id: 'a3705fd8-6e1c-4b29-8f94-d7c2b05e916a',
    name: 'Cherry Studio',
    prefix: `${API_KEY_PREFIX}3C8B`,
    suffix: '4QLM',
    status: 'active',
    totalLimitMicrounits: null,
    dailyLimitMicrounits: 20_000_000,
    spentMicrounits: 2_400_815,
    todaySpentMicrounits: 0,
    requestCount: 12,
    modelGroupId: 'premium',
    modelGroup: { id: 'premium', name: '尊享', multiplierMicros: 2_000_000, available: true },
    allowedIps: ['203.0.113.7', '10.0.0.0/8'],
    expiresAt: '2026-10-30T09:19:00+08:00',
    createdAt: '2026-07-28T09:19:00+08:00',
    lastUsedAt: '2026-08-06T21:05:00+08:00',
  },
  {
    ...PLAIN_KEY,
    id: '1d96c24b-8ef5-4073-a5b8-6f3e07d9c2a1',
    name: '早鸟脚本',
    prefix: `${API_KEY_PREFIX}9D1E`,
    suffix: 'X7TR',
    status: 'active',
    totalLimitMicrounits: null,
    dailyLimitMicrounits: null,
    spentMicrounits: 660_000,
    todaySpentMicrounits: 0,
    requestCount: 4,
    modelGroupId: 'earlybird',
    modelGroup: { id: 'earlybird', name: 'earlybird', multiplierMicros: null, available: false },
    createdAt: '2026-07-02T11:40:00+08:00',
    lastUsedAt: '2026-07-20T16:22:00+08:00',
  },
  {
    ...PLAIN_KEY,
    id: 'f82b5ea0-473d-4c1f-b9d6-0a8e61c7f354',
    name: '归档脚本',
    prefix: `${API_KEY_PREFIX}5B6C`,
    suffix: 'P2WQ',
    status: 'disabled',
    totalLimitMicrounits: 10_000_000,
    dailyLimitMicrounits: null,
    spentMicrounits: 3_100_000,
    todaySpentMicrounits: 0,
    requestCount: 26,
    createdAt: '2026-05-08T10:00:00+08:00',
    lastUsedAt: '2026-06-11T23:48:00+08:00',
  },
  {
    ...PLAIN_KEY,
    id: '60c7e9f3-b51a-4d84-8263-5ce0d1fa97b8',
    name: '额度用完的旧项目',
    prefix: `${API_KEY_PREFIX}2E9F`,
    suffix: 'K8HN',
    status: 'active',
    totalLimitMicrounits: 30_000_000,
    dailyLimitMicrounits: null,
    spentMicrounits: 30_000_000,
    todaySpentMicrounits: 0,
    requestCount: 143,
    createdAt: '2026-06-20T15:30:00+08:00',
    lastUsedAt: '2026-08-02T09:12:00+08:00',
  },
]

export const keySeeds = (): KeysSlice => ({
  apiKeys: [...demoApiKeys],
  keySecrets: new Map(
    demoApiKeys
      .filter(({ id }) => id !== DEV_MACHINE_KEY_ID)
      .map(({ id, prefix, suffix }) => [id, prefix + randomCode(24) + suffix]),
  ),
  leaderboardRefreshedAt: null,
})
