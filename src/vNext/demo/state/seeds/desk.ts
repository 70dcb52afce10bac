/*
 * Supplies the administration side of the demo: ledger, audit log, code batches, recharge orders
 * and one open alert, joined with imported usage and anomalies. Some records refer to each other
 * by ids written out by hand, so a change in one place needs its counterpart: the audit entry for
 * creating a batch repeats that batch's id, amount, quantity and time. Dates written out here are
 * fixed, while the home figures and the alert are computed from the moment of loading. deskSeeds
 * gathers it all into one slice.
 */
import type {
  AdminLedgerEntry,
  AdminRechargeOrder,
  AuditEntry,
  LedgerEntry,
  OpsAlert,
  RechargeCodeBatch,
} from '../../../core/api/types'
import { demoUser } from '../../../core/demo/session'
import type { DeskSlice } from '../types'
import { homeFigures } from './figures'
import { demoTimeFromLoad } from './loadTime'
import { demoLedgerEntries } from './money'
import { DEMO_OPERATOR, demoUserRef } from './people'
import { DEMO_ADMIN_USAGE, DEMO_ANOMALIES } from './requests'

/**
 * The register entry in the audit log has THIRD as its actor and the literal target u-demo-03, so
 * the user at index 2 has to stay the one with that id.
 */
const [FIRST, SECOND, THIRD] = [demoUserRef(0), demoUserRef(1), demoUserRef(2)]

/** The newest entries of the user's own ledger, spread over the demo users. */
function toAdminEntry(entry: LedgerEntry, position: number): AdminLedgerEntry {
  // Entries other than adjustments alternate by position between two users: 0, 2 and 4 go to
  // FIRST, 1 and 3 to SECOND. An adjustment uses up its position too, so the entry after it keeps
  // the user it would have had anyway.
  if (entry.type !== 'adjustment') {
    return { ...entry, user: position % 2 === 0 ? FIRST : SECOND, operator: null }
  }
  // An adjustment keeps its id, amount, balances and time, while the fields after the spread
  // replace its reference and description and add the operator. The order matters: with the spread
  // last, the entry's own values would win. The replacements are fixed, so a second adjustment
  // among the five entries would repeat the same reference and idempotency key.
  return {
    ...entry,
    referenceType: 'admin_adjustment',
    referenceId: 'adj_demo_003',
    idempotencyKey: 'idem_adjust_demo_003',
    description: '内测体验金（人工调账）',
    user: THIRD,
    operator: DEMO_OPERATOR,
  }
}

/**
 * The closing entry shows the case without a user or an operator: a reversal by the system takes
 * back 50,000,000 micro-units, ¥50, and leaves 0. Readers of this list must therefore accept null
 * for both.
 */
export const DEMO_ADMIN_LEDGER: readonly AdminLedgerEntry[] = [
  ...demoLedgerEntries.slice(0, 5).map(toAdminEntry),
  {
    id: 'd8a1547e-3bc9-4206-9e7f-f05b6c2d8193',
    type: 'reversal',
    amountMicrounits: -50_000_000,
    availableAfterMicrounits: 0,
    reservedAfterMicrounits: 0,
    status: 'posted',
    referenceType: 'system_reversal',
    referenceId: 'rev_demo_001',
    description: '批次作废回收（系统）',
    createdAt: '2026-07-10T09:00:00+08:00',
    user: null,
    operator: null,
  },
]

/**
 * The operator in the audit log carries the member number of demoUser on top of the DEMO_OPERATOR
 * fields. Several entries point to this one object, so a change to it in place would show in all
 * of them; createDemoState hands out copies.
 */
const OPERATOR_REF = { ...DEMO_OPERATOR, memberNo: demoUser.memberNo }

/** Newest first. Codes and passwords never enter the log. */
export const DEMO_AUDIT_LOG: readonly AuditEntry[] = [
  {
    id: 'audit-demo-001',
    action: 'model.rename',
    targetType: 'model',
    targetId: 'glm-5.2',
    metadata: { changes: { id: { from: 'glm-5.2-preview', to: 'glm-5.2' } }, reason: '正式版上线' },
    ipAddress: '203.0.113.24',
    createdAt: '2026-07-13T09:12:00+08:00',
    actor: OPERATOR_REF,
  },
  {
    id: 'audit-demo-002',
    action: 'wallet.adjust',
    targetType: 'user',
    targetId: 'u-demo-03',
    metadata: { amountMicrounits: 10_000_000, reason: '内测体验金' },
    ipAddress: '203.0.113.24',
    createdAt: '2026-07-11T10:00:00+08:00',
    actor: OPERATOR_REF,
  },
  {
    id: 'audit-demo-003',
    action: 'recharge_code.create',
    targetType: 'recharge_code_batch',
    targetId: 'b27d94e1-605c-4fa8-83b6-1e9f7a0cd542',
    metadata: { amountMicrounits: 50_000_000, quantity: 100, note: '暑期活动' },
    ipAddress: '203.0.113.24',
    createdAt: '2026-07-10T15:30:00+08:00',
    actor: OPERATOR_REF,
  },
  {
    id: 'audit-demo-004',
    action: 'user.reset_password',
    targetType: 'user',
    targetId: 'u-demo-02',
    metadata: null,
    ipAddress: '203.0.113.24',
    createdAt: '2026-07-09T18:42:00+08:00',
    actor: OPERATOR_REF,
  },
  {
    id: 'audit-demo-005',
    action: 'user.disabled',
    targetType: 'user',
    targetId: 'u-demo-03',
    metadata: { changes: { status: { from: 'active', to: 'suspended' } }, reason: '共用账号，已邮件告知' },
    ipAddress: '203.0.113.24',
    createdAt: '2026-07-09T18:20:00+08:00',
    actor: OPERATOR_REF,
  },
  {
    id: 'audit-demo-006',
    action: 'recharge_code.redeem',
    targetType: 'recharge_code',
    targetId: 'RC-DEMO-001',
    metadata: { amountMicrounits: 50_000_000 },
    ipAddress: '198.51.100.61',
    createdAt: '2026-07-08T21:07:00+08:00',
    actor: SECOND,
  },
  {
    id: 'audit-demo-007',
    action: 'auth.register',
    targetType: 'user',
    targetId: 'u-demo-03',
    metadata: { invite: '首批内测口令' },
    ipAddress: '192.0.2.118',
    createdAt: '2026-07-01T12:33:00+08:00',
    actor: THIRD,
  },
]

/** Newest first. */
export const DEMO_CODE_BATCHES: readonly RechargeCodeBatch[] = [
  {
    id: '6f48c2d0-a917-4b3e-95d8-c3e70b16fa29',
    amountMicrounits: 52_000_000,
    paidAmountMicrounits: 50_000_000,
    multiplierMicros: 1_040_000,
    multiplier: 1.04,
    quantity: 50,
    redeemedCount: 7,
    disabledCount: 0,
    expiresAt: '2026-12-31T23:59:59+08:00',
    note: '临江小铺寄售，按月对账',
    createdAt: '2026-08-05T11:20:00+08:00',
  },
  {
    id: 'b27d94e1-605c-4fa8-83b6-1e9f7a0cd542',
    amountMicrounits: 50_000_000,
    quantity: 100,
    redeemedCount: 36,
    disabledCount: 0,
    expiresAt: '2026-10-31T23:59:59+08:00',
    note: '暑期活动',
    createdAt: '2026-07-10T15:30:00+08:00',
  },
  {
    id: '0ac5e38b-7d12-4694-b8f0-592d6ea41c73',
    amountMicrounits: 10_000_000,
    quantity: 200,
    redeemedCount: 158,
    disabledCount: 0,
    expiresAt: null,
    note: null,
    createdAt: '2026-07-03T10:05:00+08:00',
  },
  {
    id: 'e93b7016-c48d-4a5f-a2e1-84f7d50b9c36',
    amountMicrounits: 20_000_000,
    quantity: 100,
    redeemedCount: 12,
    disabledCount: 88,
    expiresAt: '2026-08-31T23:59:59+08:00',
    note: '渠道测试（已停发）',
    createdAt: '2026-06-29T16:48:00+08:00',
  },
]

/** Newest first. */
export const DEMO_ADMIN_ORDERS: readonly AdminRechargeOrder[] = [
  {
    orderNo: 'R202608031201440007',
    user: FIRST,
    paidAmountMicrounits: 100_000_000,
    creditAmountMicrounits: 110_000_000,
    channel: 'xunhu',
    status: 'pending',
    createdAt: '2026-08-03T12:01:44+08:00',
    paidAt: null,
    channelTransactionNo: null,
  },
  {
    orderNo: 'R202608021947080006',
    user: SECOND,
    paidAmountMicrounits: 50_000_000,
    creditAmountMicrounits: 53_000_000,
    channel: 'zpay',
    status: 'paid',
    createdAt: '2026-08-02T19:47:08+08:00',
    paidAt: '2026-08-02T19:47:51+08:00',
    channelTransactionNo: '2026080222001400006180427735',
  },
  {
    orderNo: 'R202607301033270005',
    user: FIRST,
    paidAmountMicrounits: 10_000_000,
    creditAmountMicrounits: 10_000_000,
    channel: 'zpay',
    status: 'pending',
    createdAt: '2026-07-30T10:33:27+08:00',
    paidAt: null,
    channelTransactionNo: null,
  },
  {
    orderNo: 'R202607282110360004',
    user: { ...THIRD, displayName: null },
    paidAmountMicrounits: 30_000_000,
    creditAmountMicrounits: 30_000_000,
    channel: 'xunhu',
    status: 'paid',
    createdAt: '2026-07-28T21:10:36+08:00',
    paidAt: '2026-07-28T21:11:12+08:00',
    channelTransactionNo: '4200002861202607285093174428',
  },
]

function openAlert(loadedAt: number): OpsAlert {
  // The offset is in hours, so minutes are divided by 60: -42 / 60 is -0.7. Both times are taken
  // once and used again for createdAt and updatedAt, which keeps the alert's dates in agreement.
  const firstSeenAt = demoTimeFromLoad(loadedAt, -42 / 60)
  const lastSeenAt = demoTimeFromLoad(loadedAt, -9 / 60)
  return {
    id: 'ops-demo-1',
    code: 'IDEMPOTENCY_COMPLETION_FAILED',
    message: '5 分钟内出现 5 次「IDEMPOTENCY_COMPLETION_FAILED」，最近一条：幂等完成写入失败（演示数据）',
    hits: 7,
    firstSeenAt,
    lastSeenAt,
    status: 'open',
    resolvedAt: null,
    resolvedByUserId: null,
    createdAt: firstSeenAt,
    updatedAt: lastSeenAt,
  }
}

/**
 * Each list is spread into a new array, so adding or removing in the state leaves the constants as
 * they are. The records inside are still those of the constants until createDemoState copies them.
 */
export const deskSeeds = (now: number): DeskSlice => ({
  homeFigures: homeFigures(now),
  adminLedger: [...DEMO_ADMIN_LEDGER],
  adminUsage: [...DEMO_ADMIN_USAGE],
  anomalies: [...DEMO_ANOMALIES],
  auditLogs: [...DEMO_AUDIT_LOG],
  batches: [...DEMO_CODE_BATCHES],
  adminRechargeOrders: [...DEMO_ADMIN_ORDERS],
  opsAlerts: [openAlert(now)],
})
