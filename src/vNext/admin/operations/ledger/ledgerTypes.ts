import type { LedgerEntryType } from '../../../core/api/types'

export const ADMIN_LEDGER_TYPE_LABELS = {
  recharge: '充值',
  settle: '消费结算',
  reserve: '预留',
  release: '预留释放',
  refund: '退款',
  adjustment: '调账',
  reversal: '冲正',
  bonus: '活动赠金',
} as const satisfies Record<LedgerEntryType, string>

export type LedgerTypeFilter = LedgerEntryType | ''

export const ADMIN_LEDGER_TYPE_FILTERS: readonly LedgerTypeFilter[] = [
  '',
  'recharge',
  'adjustment',
  'settle',
  'bonus',
]
