/*
 * Supplies the starting referral settings, with their default share text, and the check-in policy.
 */
import { DEMO_CHECKIN_DEFAULTS } from '../../shared/constants'
import type { PoliciesSlice } from '../types'

const SHARE_TEXT = [
  '邀请你体验栖川：一个账号，装下你需要的所有模型。',
  '现在用邀请码注册即送 {bonus} 元体验金（活动限量，送完即止）。',
  '邀请码：{code}（注册时填写）',
  '新手引导直达（邀请码已带上）：{link}',
].join('\n')

/**
 * The budget figures are typed by hand and must agree: 1_000_000_000 minus 36_000_000 spent leaves
 * 964_000_000. Eight signup bonuses of 3_000_000 make 24_000_000 of the spending; the three
 * rebates account for the other 12_000_000.
 */
export const policySeeds = (): PoliciesSlice => ({
  referralConfig: {
    enabled: true,
    inviteeBonusMicrounits: 3_000_000,
    inviterRebatePercent: 10,
    inviterRebateMinMicrounits: 3_000_000,
    inviterRebateMaxMicrounits: 20_000_000,
    shareText: '',
    shareTextDefault: SHARE_TEXT,
    budgetMicrounits: 1_000_000_000,
    perInviterCap: 10,
    adminInviterCap: 200,
    perIpDailyCap: 3,
    spentMicrounits: 36_000_000,
    remainingMicrounits: 964_000_000,
    signupGrantCount: 8,
    rebateGrantCount: 3,
  },
  checkinPolicy: DEMO_CHECKIN_DEFAULTS,
  checkinRevision: 1,
})
