import { ArrowDownToLine, Gift, History, type LucideIcon, MessageCircle, Undo2, Wrench } from 'lucide-react'
import type { LedgerEntryType, TransactionFilterType } from '../../../core/api/types'

export interface LedgerTypeInfo {
  /** Text key of the row's label; an entry's own description goes before it. */
  readonly label: string
  readonly icon: LucideIcon
}

export const LEDGER_ENTRY_TYPES = {
  recharge: { label: '充值', icon: ArrowDownToLine },
  settle: { label: '对话结算', icon: MessageCircle },
  reserve: { label: '预留', icon: MessageCircle },
  release: { label: '预留释放', icon: History },
  refund: { label: '退款', icon: Undo2 },
  adjustment: { label: '人工调账', icon: Wrench },
  reversal: { label: '冲正', icon: History },
  bonus: { label: '活动赠金', icon: Gift },
} as const satisfies Readonly<Record<LedgerEntryType, LedgerTypeInfo>>

const OTHER_ENTRY: LedgerTypeInfo = { label: '其他', icon: Wrench }

/** Newer backends may send types that this version does not know. */
export function ledgerTypeInfo(type: string): LedgerTypeInfo {
  const known: Readonly<Record<string, LedgerTypeInfo>> = LEDGER_ENTRY_TYPES
  return Object.hasOwn(known, type) ? (known[type] ?? OTHER_ENTRY) : OTHER_ENTRY
}

/** The id is what the backend filters by; the empty one asks for every type. */
export const LEDGER_TYPE_FILTERS = [
  { id: '', label: '全部' },
  { id: 'recharge', label: '充值' },
  { id: 'settle', label: '消费' },
  { id: 'bonus', label: '活动赠金' },
  { id: 'adjustment', label: '调账' },
  { id: 'other', label: '其他' },
] as const satisfies readonly { id: TransactionFilterType | ''; label: string }[]
