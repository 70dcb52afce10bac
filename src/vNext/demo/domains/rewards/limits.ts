/*
 * Sets the ranges that reward settings must stay within and checks an invitation campaign against
 * them. `isWholeWithin` is the shared test; the check-in ranges are a table for others to walk
 * through, while the campaign check is written out because some of its rules span two fields. The
 * first broken rule throws, so the order of the checks decides which message appears.
 */
import type { ReferralConfigInput } from '../../../core/api/types'
import { refusal } from '../../engine/errors'
import type { CheckinPolicy } from '../../state/types'

/**
 * In millionths of a yuan: ¥100 for the invited user, and ¥200 below for the inviter.
 */
const MAX_INVITEE_BONUS = 100_000_000
const MAX_INVITER_REBATE = 200_000_000

/**
 * Both limits are included. Undefined, NaN and fractions give false, and a true result narrows the
 * type to a number.
 */
export const isWholeWithin = (value: number | undefined, min: number, max: number): value is number =>
  Number.isSafeInteger(value) && value !== undefined && value >= min && value <= max

/**
 * `enabled` is a switch and has no range, so it is excluded.
 */
interface CheckinRange {
  field: Exclude<keyof CheckinPolicy, 'enabled'>
  min: number
  max: number
  label: string
}

/** In the order in which a change is checked. */
export const CHECKIN_RANGES: readonly CheckinRange[] = [
  { field: 'dailyMicrounits', min: 0, max: 5_000_000, label: '每日赠送（微元）' },
  { field: 'day7Multiplier', min: 1, max: 10, label: '第 7 天倍数' },
  { field: 'budgetMonthlyMicrounits', min: 0, max: 100_000_000_000, label: '月预算（微元，0=不限）' },
  { field: 'perIpDailyCap', min: 0, max: 1000, label: '同 IP 每日份数（0=不限）' },
]

const invalid = (message: string) => refusal(400, 'REFERRAL_CONFIG_INVALID', message)

/** The amounts and caps of an invitation campaign, once they hold together; the caps may be left out. */
export function checkReferralInput(input: ReferralConfigInput) {
  const {
    inviteeBonusMicrounits,
    inviterRebatePercent,
    inviterRebateMinMicrounits,
    inviterRebateMaxMicrounits,
    adminInviterCap,
    perIpDailyCap,
  } = input
  // Amounts are checked one by one before they are compared, so the comparison below works on
  // whole numbers.
  if (
    !isWholeWithin(inviteeBonusMicrounits, 0, MAX_INVITEE_BONUS) ||
    !isWholeWithin(inviterRebateMinMicrounits, 0, MAX_INVITER_REBATE) ||
    !isWholeWithin(inviterRebateMaxMicrounits, 0, MAX_INVITER_REBATE)
  ) {
    throw invalid('金额超出可配置范围')
  }
  if (!isWholeWithin(inviterRebatePercent, 0, 100)) throw invalid('返利比例需为 0–100 的整数')
  // A highest rebate of 0 sets no limit.
  if (inviterRebateMaxMicrounits > 0 && inviterRebateMinMicrounits > inviterRebateMaxMicrounits) {
    // A lowest rebate of 5_000_000 is refused with a highest of 3_000_000, but passes with a
    // highest of 0.
    throw invalid('返利保底不能高于封顶')
  }
  // A cap that was left out skips the check; null does not and is refused.
  if (adminInviterCap !== undefined && !isWholeWithin(adminInviterCap, 0, 100_000)) {
    throw invalid('店主码名额 adminInviterCap 需为 0–100000 的整数')
  }
  if (perIpDailyCap !== undefined && !isWholeWithin(perIpDailyCap, 0, 1000)) {
    throw invalid('同 IP 24 小时发放上限 perIpDailyCap 需为 0–1000 的整数')
  }
  // A cap that was left out stays undefined, so the caller can tell it from a cap of 0.
  return {
    inviteeBonusMicrounits,
    inviterRebatePercent,
    inviterRebateMinMicrounits,
    inviterRebateMaxMicrounits,
    adminInviterCap,
    perIpDailyCap,
  }
}
