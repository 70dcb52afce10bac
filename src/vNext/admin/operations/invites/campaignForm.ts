import type { ReferralConfig, ReferralConfigInput } from '../../../core/api/types'
import type { SharedFields } from '../../../shell/kit/data/mergeChanges'
import { MICROUNITS_PER_YUAN, parseMoney, yuanToMicrounits } from '../../../shell/kit/format'
import type { Checked } from '../../shared/useCheckedEditor'

/** The texts of the form as they are typed. */
export interface CampaignForm {
  readonly bonus: string
  readonly percent: string
  readonly min: string
  readonly max: string
  readonly shareText: string
  readonly adminCap: string
  readonly ipCap: string
}

/** Another spelling of the same number is no change. */
const meaning = (text: string) => (text.trim() === '' ? '' : Number(text))

export const CAMPAIGN_FIELDS = {
  bonus: { label: '受邀注册赠金（元）', meaning },
  percent: { label: '首充返利比例（%）', meaning },
  min: { label: '返利保底（元）', meaning },
  max: { label: '返利封顶（元，0=关闭返利）', meaning },
  shareText: { label: '邀请页复制文案（留空 = 用默认文案）', meaning: text => text.trim() },
  adminCap: { label: '店主码名额（人，0=店主码不发赠金）', meaning },
  ipCap: { label: '同一 IP 24 小时最多发（份）', meaning },
} as const satisfies SharedFields<CampaignForm>

export const MAX_SHARE_TEXT_LENGTH = 600
const ADMIN_INVITER_CAP_MAX = 100_000
const PER_IP_DAILY_CAP_MAX = 1000
const MAX_BONUS_MICROUNITS = 100 * MICROUNITS_PER_YUAN
const MAX_REBATE_MICROUNITS = 200 * MICROUNITS_PER_YUAN

export function parseYuanMicrounits(text: string): number | null {
  const yuan = parseMoney(text)
  return yuan === null ? null : yuanToMicrounits(yuan)
}

export const microunitsToYuanText = (microunits: number): string => String(microunits / MICROUNITS_PER_YUAN)

function parseCapCount(text: string, max: number): number | null {
  const trimmed = text.trim()
  return /^\d{1,9}$/.test(trimmed) && Number(trimmed) <= max ? Number(trimmed) : null
}

export const campaignFormOf = (config: ReferralConfig): CampaignForm => ({
  bonus: microunitsToYuanText(config.inviteeBonusMicrounits),
  percent: String(config.inviterRebatePercent),
  min: microunitsToYuanText(config.inviterRebateMinMicrounits),
  max: microunitsToYuanText(config.inviterRebateMaxMicrounits),
  shareText: config.shareText,
  adminCap: config.adminInviterCap === undefined ? '' : String(config.adminInviterCap),
  ipCap: config.perIpDailyCap === undefined ? '' : String(config.perIpDailyCap),
})

/** What the form asks for, or the first thing that is wrong with it. Caps that the backend lacks stay out. */
export function readCampaignForm(
  form: CampaignForm,
  offered: ReferralConfig,
): Checked<ReferralConfigInput, CampaignForm> {
  const inviteeBonusMicrounits = parseYuanMicrounits(form.bonus)
  if (inviteeBonusMicrounits === null || inviteeBonusMicrounits > MAX_BONUS_MICROUNITS) {
    return { fault: '受邀注册赠金需为 0–100 元（最多两位小数）' }
  }
  const percent = form.percent.trim()
  if (!/^\d+$/.test(percent) || Number(percent) > 100) return { fault: '返利比例需为 0–100 的整数' }

  const inviterRebateMinMicrounits = parseYuanMicrounits(form.min)
  if (inviterRebateMinMicrounits === null || inviterRebateMinMicrounits > MAX_REBATE_MICROUNITS) {
    return { fault: '返利保底需为 0–200 元' }
  }
  const inviterRebateMaxMicrounits = parseYuanMicrounits(form.max)
  if (inviterRebateMaxMicrounits === null || inviterRebateMaxMicrounits > MAX_REBATE_MICROUNITS) {
    return { fault: '返利封顶需为 0–200 元' }
  }
  // A maximum of nothing turns the rebate off, whatever the minimum says.
  if (inviterRebateMaxMicrounits > 0 && inviterRebateMinMicrounits > inviterRebateMaxMicrounits) {
    return { fault: '返利保底不能高于封顶' }
  }
  const shareText = form.shareText.trim()
  if (shareText.length > MAX_SHARE_TEXT_LENGTH) return { fault: '邀请文案最长 600 字' }

  const adminInviterCap = parseCapCount(form.adminCap, ADMIN_INVITER_CAP_MAX)
  const offersAdminCap = offered.adminInviterCap !== undefined
  if (offersAdminCap && adminInviterCap === null) return { fault: '店主码名额需为 0–100000 的整数' }

  const perIpDailyCap = parseCapCount(form.ipCap, PER_IP_DAILY_CAP_MAX)
  const offersIpCap = offered.perIpDailyCap !== undefined
  if (offersIpCap && perIpDailyCap === null) return { fault: '同 IP 24 小时发放上限需为 0–1000 的整数' }

  return {
    input: {
      inviteeBonusMicrounits,
      inviterRebatePercent: Number(percent),
      inviterRebateMinMicrounits,
      inviterRebateMaxMicrounits,
      shareText,
      ...(offersAdminCap && adminInviterCap !== null && { adminInviterCap }),
      ...(offersIpCap && perIpDailyCap !== null && { perIpDailyCap }),
    },
  }
}
