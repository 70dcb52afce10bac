import type { LedgerEntry, Wallet, WalletAdjustmentInput } from '../../../core/api/types'
import type { SharedFields } from '../../../shell/kit/data/mergeChanges'
import { parseMoney, yuanToMicrounits } from '../../../shell/kit/format'
import type { Checked } from '../../shared/useCheckedEditor'

/** By so much, or to so much. */
export type AdjustMode = 'delta' | 'set'

interface TypedAdjustment {
  readonly mode: AdjustMode
  readonly amount: string
  readonly reason: string
}

export interface AdjustmentForm extends TypedAdjustment {
  /** What was sent without an answer, and the balance that it was meant for: it may be posted, or still will be. */
  readonly unconfirmed: { readonly input: WalletAdjustmentInput; readonly balance: number } | null
}

export const NO_ADJUSTMENT: AdjustmentForm = { mode: 'delta', amount: '', reason: '', unconfirmed: null }

export const ADJUSTMENT_FIELDS: SharedFields<AdjustmentForm> = {
  mode: { label: '调账方式' },
  amount: { label: '调整金额（元）' },
  reason: { label: '原因（必填，写入审计）' },
  unconfirmed: { label: '' },
}

const MIN_REASON = 4

/** What has to be posted so that the balance becomes the typed one; null while none is typed. */
export function differenceTo(target: string, current: number): number | null {
  const yuan = parseMoney(target)
  return yuan === null ? null : yuanToMicrounits(yuan) - current
}

/** The adjustment of a user whose balance was `current` when the form opened. */
export function readAdjustment(
  { mode, amount, reason }: TypedAdjustment,
  userId: string,
  current: number,
): Checked<WalletAdjustmentInput, AdjustmentForm> {
  const amountMicrounits =
    mode === 'set'
      ? differenceTo(amount, current)
      : yuanToMicrounits(parseMoney(amount, { allowNegative: true }) ?? 0)
  if (amountMicrounits === null) return { fault: '请输入目标余额（元，不能为负，最多两位小数）' }
  if (amountMicrounits === 0) {
    return {
      fault:
        mode === 'set' ? '目标余额与当前一致，无需调整' : '请输入非 0 金额（元，最多两位小数），负数表示扣减',
    }
  }
  const trimmed = reason.trim()
  if (trimmed.length < MIN_REASON) return { fault: '原因至少 4 个字（将写入审计日志）' }
  return {
    input: {
      userId,
      amountMicrounits,
      reason: trimmed,
      // A target must not be applied to a balance that nobody has seen.
      ...(mode === 'set' && { expectedCurrentMicrounits: current }),
    },
  }
}

export function walletAfter(entry: LedgerEntry, before: Wallet): Wallet {
  // The text of the old balance goes with it.
  const { displayAvailable: _outdated, ...wallet } = before
  return {
    ...wallet,
    availableMicrounits: entry.availableAfterMicrounits,
    reservedMicrounits: entry.reservedAfterMicrounits,
    updatedAt: entry.createdAt,
  }
}
