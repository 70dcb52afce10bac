import type {
  AdminLedgerEntry,
  AdminRechargeOrder,
  LedgerEntry,
  RechargeCode,
  RechargeCodeBatch,
  RechargeOrder,
  RechargeOrderStatus,
  UpstreamBalance,
  UpstreamBalanceKind,
  Wallet,
} from '../../core/api/types'
import { many, pick, textAt, timeAt } from './many'
import { personRef, userRef } from './userRefs'

export const wallet = (vary: Partial<Wallet> = {}): Wallet => ({
  currency: 'CNY',
  scale: 1_000_000,
  availableMicrounits: 86_500_000,
  reservedMicrounits: 0,
  lifetimeSpentMicrounits: 34_780_000,
  updatedAt: timeAt(0),
  ...vary,
})

type Movement = readonly [LedgerEntry['type'], number, LedgerEntry['referenceType']]

const MOVEMENTS: readonly [Movement, ...Movement[]] = [
  ['settle', -1_200_000, 'model_request'],
  ['recharge', 50_000_000, 'recharge_order'],
  ['refund', 340_000, 'video_task'],
  ['adjustment', -98_765_432_100, 'admin_adjustment'],
  ['bonus', 5_000_000, 'referral'],
  ['reserve', -3_600_000, 'video_task'],
  ['release', 3_600_000, 'video_task'],
  ['reversal', -50_000_000, 'system_reversal'],
  ['settle', -1, 'model_request'],
]

/** Every type, amounts from one micro-unit to a hundred thousand yuan, and a balance below zero. */
export function ledgerLine(vary: Partial<LedgerEntry> = {}, index = 0): LedgerEntry {
  const [type, amountMicrounits, referenceType] = pick(MOVEMENTS, index)
  return {
    id: `ledger-${index}`,
    type,
    amountMicrounits,
    availableAfterMicrounits: index % 11 === 7 ? -2_500_000 : 86_500_000 - index * 10_000,
    reservedAfterMicrounits: 0,
    status: 'posted',
    referenceType,
    referenceId: index % 4 === 3 ? null : `req-${index}`,
    description: index % 6 === 5 ? '' : textAt(index),
    createdAt: timeAt(index),
    ...vary,
  }
}
export const ledgerLines = many(ledgerLine)

/** Adjustments name who made them; the system's own entries name nobody. */
export function adminLedgerLine(vary: Partial<AdminLedgerEntry> = {}, index = 0): AdminLedgerEntry {
  const line = ledgerLine({}, index)
  return {
    ...line,
    user: line.type === 'reversal' ? null : userRef({}, index),
    operator: line.type === 'adjustment' ? personRef(index) : null,
    ...vary,
  }
}

/** One in each state, then round again. */
export function rechargeOrder(vary: Partial<RechargeOrder> = {}, index = 0): RechargeOrder {
  const status: RechargeOrderStatus = pick(['paid', 'pending', 'expired', 'canceled'], index)
  return {
    orderNo: `QC20260915${String(index).padStart(10, '0')}`,
    status,
    channel: index % 2 === 0 ? 'xunhu' : 'zpay',
    channelLabel: index % 2 === 0 ? '微信支付' : '支付宝',
    displayPaid: '¥30',
    displayCredit: '¥33.00',
    canRepay: status === 'pending',
    createdAt: timeAt(index),
    paidAt: status === 'paid' ? timeAt(index) : null,
    ...vary,
  }
}

export function adminRechargeOrder(vary: Partial<AdminRechargeOrder> = {}, index = 0): AdminRechargeOrder {
  const { orderNo, status, channel, createdAt, paidAt } = rechargeOrder({}, index)
  return {
    ...{ orderNo, status, channel, createdAt, paidAt },
    user: userRef({}, index),
    paidAmountMicrounits: 30_000_000,
    creditAmountMicrounits: 33_000_000,
    channelTransactionNo: paidAt && `42000028612026${String(index).padStart(14, '0')}`,
    ...vary,
  }
}

/** Untouched, partly used, stopped and given away. */
export const codeBatch = (vary: Partial<RechargeCodeBatch> = {}, index = 0): RechargeCodeBatch => ({
  id: `batch-${index}`,
  amountMicrounits: 50_000_000,
  paidAmountMicrounits: pick([50_000_000, 48_000_000, 0], index),
  quantity: 100,
  redeemedCount: pick([0, 36, 12, 100], index),
  disabledCount: index % 4 === 2 ? 88 : 0,
  expiresAt: index % 3 === 2 ? '2026-08-31T23:59:59+08:00' : null,
  note: index % 2 === 1 ? textAt(index) : null,
  createdAt: timeAt(index),
  ...vary,
})

/** Free, used and stopped ones in turn. */
export function rechargeCode(vary: Partial<RechargeCode> = {}, index = 0): RechargeCode {
  const redeemer = index % 3 === 1 ? userRef({}, index) : null
  return {
    id: `code-${index}`,
    prefix: 'QC-R-7FK',
    suffix: String(index).padStart(4, '0'),
    amountMicrounits: 50_000_000,
    createdAt: timeAt(index),
    expiresAt: null,
    redeemedAt: redeemer && timeAt(index),
    redeemedByUserId: redeemer?.id ?? null,
    redeemedByEmail: redeemer?.email ?? null,
    redeemedByDisplayName: redeemer?.displayName ?? null,
    disabledAt: index % 3 === 2 ? timeAt(index) : null,
    ...vary,
  }
}

/** Fresh, refused, never read, in debt and written down by hand. */
export function upstreamBalance(vary: Partial<UpstreamBalance> = {}, index = 0): UpstreamBalance {
  const kind: UpstreamBalanceKind = pick(
    ['newapi-account', 'openai-dashboard', 'deepseek', 'moonshot', 'manual'],
    index,
  )
  const isRelay = kind === 'newapi-account' || kind === 'openai-dashboard'
  const now = new Date().toISOString()
  return {
    id: `balance-${index}`,
    name: textAt(index),
    kind,
    baseUrl: isRelay ? 'https://relay.example' : null,
    hasCredential: kind !== 'manual',
    credentialSuffix: kind === 'manual' ? null : '3fXa',
    amountMicrounits: pick([412_350_000, 268_400_000, null, -3_000_000], index),
    currency: isRelay ? 'UNIT' : 'CNY',
    note: index % 3 === 2 ? textAt(1) : null,
    lastFetchedAt: now,
    lastError: index % 4 === 1 ? '上游应答 401' : null,
    lastSuccessAt: pick([now, timeAt(40), null], index),
    cnyPerUnitMicrounits: isRelay ? 250_000 : null,
    estimatedCnyMicrounits: isRelay ? 103_087_500 : null,
    sortOrder: index,
    createdAt: timeAt(index),
    updatedAt: timeAt(index),
    ...vary,
  }
}
