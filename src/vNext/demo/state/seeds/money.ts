import type {
  LedgerEntry,
  RechargeChannelId,
  RechargeOrder,
  RechargePackage,
  UsageRecord,
  UsageUser,
  Wallet,
} from '../../../core/api/types'
import { demoUser } from '../../../core/demo/session'
import { addBusinessDays, businessDay, HOUR_MS } from '../../engine/days'
import type { MoneySlice } from '../types'
import { DEV_MACHINE_KEY_ID } from './keys'

export const demoWallet: Readonly<Wallet> = {
  currency: 'CNY',
  scale: 1_000_000,
  availableMicrounits: 86_500_000,
  reservedMicrounits: 1_200_000,
  lifetimeSpentMicrounits: 34_780_000,
  displayAvailable: '¥86.50',
  updatedAt: '2026-07-13T09:00:00+08:00',
}

/** What the wallet becomes when the demo recharge code is redeemed. */
export const demoWalletAfterRedeem: Readonly<Wallet> = {
  ...demoWallet,
  availableMicrounits: 136_500_000,
  displayAvailable: '¥136.50',
  updatedAt: '2026-07-13T09:05:00+08:00',
}

export const demoRedeemLedgerEntry: Readonly<LedgerEntry> = {
  id: '3f0c7a8e-52d1-4b96-8a47-c9e15d60b2f4',
  type: 'recharge',
  amountMicrounits: 50_000_000,
  availableAfterMicrounits: 136_500_000,
  reservedAfterMicrounits: 1_200_000,
  status: 'posted',
  referenceType: 'recharge_code',
  referenceId: 'RC-DEMO-002',
  description: '充值码兑换',
  createdAt: '2026-07-13T09:05:00+08:00',
}

/** Newest first; each balance follows from the entry below it. Real requests cost fractions of a cent, as one of these. */
export const demoLedgerEntries: readonly LedgerEntry[] = [
  {
    id: '91d4e6b0-7c3f-4a28-b5e9-0f62a8c7d315',
    type: 'settle',
    amountMicrounits: -1_200_000,
    availableAfterMicrounits: 86_500_000,
    reservedAfterMicrounits: 1_200_000,
    status: 'posted',
    referenceType: 'model_request',
    referenceId: 'req_demo_001',
    description: 'GPT-5.6 Turbo 对话结算',
    createdAt: '2026-07-13T08:42:00+08:00',
  },
  {
    id: 'c57a20f8-1e9b-4d63-9284-b3d7f1065ea9',
    type: 'recharge',
    amountMicrounits: 50_000_000,
    availableAfterMicrounits: 87_700_000,
    reservedAfterMicrounits: 0,
    status: 'posted',
    referenceType: 'recharge_code',
    referenceId: 'RC-DEMO-001',
    description: '充值码兑换',
    createdAt: '2026-07-13T08:30:00+08:00',
  },
  {
    id: '08be93d1-64f7-4c05-a1d8-7e2c5b9f4036',
    type: 'refund',
    amountMicrounits: 340_000,
    availableAfterMicrounits: 37_700_000,
    reservedAfterMicrounits: 0,
    status: 'posted',
    referenceType: 'model_request',
    referenceId: 'req_demo_000',
    description: '请求失败自动退款',
    createdAt: '2026-07-12T22:10:00+08:00',
  },
  {
    id: 'e6213c9f-b8a5-4f70-8d1e-45c09a7b62d8',
    type: 'settle',
    amountMicrounits: -2_760_815,
    availableAfterMicrounits: 37_360_000,
    reservedAfterMicrounits: 0,
    status: 'posted',
    referenceType: 'model_request',
    referenceId: 'req_demo_112',
    description: 'Claude Sonnet 对话结算',
    createdAt: '2026-07-12T21:58:00+08:00',
  },
  {
    id: '5ad87f04-93c2-4e1b-b660-d2f83e91ca57',
    type: 'adjustment',
    amountMicrounits: 10_000_000,
    availableAfterMicrounits: 40_120_815,
    reservedAfterMicrounits: 0,
    status: 'posted',
    referenceType: 'internal',
    referenceId: null,
    idempotencyKey: null,
    description: '余额调整',
    createdAt: '2026-07-11T10:00:00+08:00',
  },
  {
    id: '2c9f51ea-07d6-48b3-95fa-816be4d03c72',
    type: 'bonus',
    amountMicrounits: 5_000_000,
    availableAfterMicrounits: 30_120_815,
    reservedAfterMicrounits: 0,
    status: 'posted',
    referenceType: 'referral',
    referenceId: null,
    description: '邀请好友注册赠金',
    createdAt: '2026-07-02T09:15:00+08:00',
  },
  {
    id: 'b40e6d73-f1a8-4295-8c3d-9a57e20f86b1',
    type: 'recharge',
    amountMicrounits: 20_000_000,
    availableAfterMicrounits: 25_120_815,
    reservedAfterMicrounits: 0,
    status: 'posted',
    referenceType: 'recharge_order',
    referenceId: 'QC20260630120000ABCD',
    description: '在线充值',
    createdAt: '2026-06-30T12:05:00+08:00',
  },
  {
    id: '76f3a8c5-2b0d-4e94-a7c1-3d5f90e8b264',
    type: 'settle',
    amountMicrounits: -880_000,
    availableAfterMicrounits: 5_120_815,
    reservedAfterMicrounits: 0,
    status: 'posted',
    referenceType: 'model_request',
    referenceId: 'req_demo_088',
    description: '文生图 ×2',
    createdAt: '2026-06-28T19:40:00+08:00',
  },
]

export const demoRechargePackages: readonly Readonly<RechargePackage>[] = [
  {
    id: 'pkg_10',
    displayPaid: '¥10',
    displayCredit: '¥10.00',
    paidAmountMicrounits: 10_000_000,
    creditAmountMicrounits: 10_000_000,
    bonusLabel: null,
  },
  {
    id: 'pkg_30',
    displayPaid: '¥30',
    displayCredit: '¥33.00',
    paidAmountMicrounits: 30_000_000,
    creditAmountMicrounits: 33_000_000,
    bonusLabel: '多送 3 元',
  },
  {
    id: 'pkg_100',
    displayPaid: '¥100',
    displayCredit: '¥115.00',
    paidAmountMicrounits: 100_000_000,
    creditAmountMicrounits: 115_000_000,
    bonusLabel: '多送 15 元',
  },
  {
    id: 'pkg_300',
    displayPaid: '¥300',
    displayCredit: '¥360.00',
    paidAmountMicrounits: 300_000_000,
    creditAmountMicrounits: 360_000_000,
    bonusLabel: '多送 60 元',
  },
]

export const CHANNEL_LABELS = { xunhu: '微信支付', zpay: '支付宝' } as const satisfies Record<
  RechargeChannelId,
  string
>

/** Year to second as fourteen digits, in UTC+8. */
const orderDigits = (time: number) =>
  new Date(time + 8 * HOUR_MS).toISOString().slice(0, 19).replace(/\D/g, '')

interface OrderSeed extends Pick<RechargeOrder, 'status' | 'channel' | 'displayPaid' | 'displayCredit'> {
  hoursOld: number
  suffix: string
  paidAfterSeconds?: number
}

function orderFromSeed(seed: OrderSeed, loadedAt: number): RechargeOrder {
  const { hoursOld, suffix, paidAfterSeconds, ...order } = seed
  const created = loadedAt - hoursOld * HOUR_MS
  return {
    orderNo: `QC${orderDigits(created)}${suffix}`,
    ...order,
    channelLabel: CHANNEL_LABELS[order.channel],
    canRepay: order.status === 'pending',
    createdAt: new Date(created).toISOString(),
    paidAt: paidAfterSeconds === undefined ? null : new Date(created + paidAfterSeconds * 1000).toISOString(),
  }
}

/** Newest first. */
const orderSeeds: readonly OrderSeed[] = [
  {
    hoursOld: 2,
    status: 'pending',
    channel: 'xunhu',
    displayPaid: '¥30',
    displayCredit: '¥33.00',
    suffix: 'A1B2',
  },
  {
    hoursOld: 30,
    status: 'pending',
    channel: 'zpay',
    displayPaid: '¥100',
    displayCredit: '¥115.00',
    suffix: 'C3D4',
  },
  {
    hoursOld: 96,
    status: 'paid',
    channel: 'xunhu',
    displayPaid: '¥300',
    displayCredit: '¥360.00',
    suffix: 'E5F6',
    paidAfterSeconds: 72,
  },
  {
    hoursOld: 192,
    status: 'expired',
    channel: 'zpay',
    displayPaid: '¥30',
    displayCredit: '¥33.00',
    suffix: 'A7B8',
  },
]

/** The user's orders; their age counts from loading. */
export const demoRechargeOrders = (loadedAt: number): RechargeOrder[] =>
  orderSeeds.map(seed => orderFromSeed(seed, loadedAt))

const ME: UsageUser = { id: demoUser.id, memberNo: '00007', name: '内测用户 07' }
const FIRST_USER: UsageUser = { id: 'u-demo-01', memberNo: '00001', name: '内测用户 01' }
const SECOND_USER: UsageUser = { id: 'u-demo-02', memberNo: null, name: '内测用户 02' }

/** The newest record; the seeded answers carry it as their bill too. */
export const demoAnswerUsage: Readonly<UsageRecord> = {
  requestId: 'req_demo_001',
  apiKeyId: null,
  model: 'gpt-5.6-turbo',
  modelDisplayName: 'GPT-5.6 Turbo',
  source: 'app',
  inputTokens: 812,
  outputTokens: 1260,
  cachedInputTokens: 0,
  costMicrounits: 1_200_000,
  priceVersion: '2026-07-01',
  durationMs: 4280,
  status: 'succeeded',
  user: ME,
  createdAt: '2026-07-13T08:42:00+08:00',
}

/** Newest first. */
export const demoUsageRecords: readonly UsageRecord[] = [
  demoAnswerUsage,
  {
    requestId: 'req_demo_000',
    apiKeyId: null,
    model: 'gemini-pro-latest',
    modelDisplayName: 'Gemini Pro',
    source: 'app',
    inputTokens: 640,
    outputTokens: 0,
    cachedInputTokens: 0,
    costMicrounits: 340_000,
    priceVersion: '2026-07-01',
    durationMs: 8100,
    status: 'refunded',
    user: FIRST_USER,
    createdAt: '2026-07-12T22:09:00+08:00',
  },
  {
    requestId: 'req_demo_112',
    apiKeyId: null,
    model: 'claude-sonnet-latest',
    modelDisplayName: 'Claude Sonnet',
    source: 'app',
    inputTokens: 1420,
    outputTokens: 890,
    cachedInputTokens: 0,
    costMicrounits: 2_760_815,
    priceVersion: '2026-07-01',
    durationMs: 5230,
    status: 'succeeded',
    user: SECOND_USER,
    createdAt: '2026-07-12T21:58:00+08:00',
  },
  {
    requestId: 'req_api_509',
    apiKeyId: DEV_MACHINE_KEY_ID,
    model: 'gpt-5.6-turbo',
    modelDisplayName: 'GPT-5.6 Turbo',
    source: 'api',
    inputTokens: 9200,
    outputTokens: 1840,
    cachedInputTokens: 4096,
    costMicrounits: 1_150_000,
    priceVersion: '2026-07-01',
    durationMs: 6900,
    status: 'succeeded',
    user: ME,
    createdAt: '2026-07-12T20:14:00+08:00',
  },
  {
    requestId: 'req_api_508',
    apiKeyId: DEV_MACHINE_KEY_ID,
    model: 'claude-sonnet-latest',
    modelDisplayName: 'Claude Sonnet',
    source: 'api',
    inputTokens: 3300,
    outputTokens: 2210,
    cachedInputTokens: 0,
    cacheWriteTokens: 2048,
    cacheWrite5mTokens: 2048,
    cacheWrite1hTokens: 0,
    cacheWriteBilling: {
      explicit1h: false,
      billedDefaultTokens: 2048,
      billed1hTokens: 0,
      defaultPricePerMillionMicrounits: 2_200_000,
      oneHourPricePerMillionMicrounits: null,
      unclassifiedTokens: 0,
    },
    costMicrounits: 3_160_000,
    priceVersion: '2026-07-01',
    durationMs: 7420,
    status: 'succeeded',
    user: ME,
    createdAt: '2026-07-12T18:47:00+08:00',
  },
]

export const moneySeeds = (now: number): MoneySlice => ({
  wallet: demoWallet,
  ledger: [...demoLedgerEntries],
  usage: [...demoUsageRecords],
  userRechargeOrders: demoRechargeOrders(now),
  rechargeOrders: new Map(),
  redeemed: false,
  // Yesterday is checked in, so that today continues a streak.
  checkins: [{ day: addBusinessDays(businessDay(now), -1), amountMicrounits: 50_000, streak: 1 }],
})
