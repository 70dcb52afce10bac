import type { InviteActivity, MyInvite } from '../../core/api/types'
import { translate } from '../../core/i18n/translate'
import { BUILD_SETTINGS } from '../../core/settings'
import { MICROUNITS_PER_YUAN } from '../../shell/kit/format'

/** What the user sends to friends: the operator's words, or else our own. */
export function inviteText(invite: MyInvite | undefined, downloadUrl: string | undefined): string {
  if (invite?.shareText) {
    return invite.shareText
      .split('\n')
      .map(line => translate(line))
      .join('\n')
  }
  const url = downloadUrl || BUILD_SETTINGS.publicHost
  return [
    translate('邀请你体验栖川：一个账号，装下你需要的所有模型。'),
    ...(bringsThreeYuan(invite?.activity)
      ? [translate('现在用邀请码注册即送 3 元体验金（活动限量，送完即止）。')]
      : []),
    ...(invite ? [translate('邀请码：{code}（注册时填写）', { code: invite.code })] : []),
    ...(url ? [translate('下载安装：{url}', { url })] : []),
  ].join('\n')
}

/** Without a word from the backend the usual gift holds. */
const bringsThreeYuan = (activity: InviteActivity | undefined): boolean =>
  !activity || (activity.enabled && activity.inviteeBonusMicrounits === 3 * MICROUNITS_PER_YUAN)

/** What an invitation brings both sides at present; null while it brings nothing. */
export function rewardText(activity: InviteActivity | undefined): string | null {
  if (!activity) {
    return translate(
      '活动期内：好友用你的码注册即得 3 元；好友完成首次充值后，你再得充值金额 10% 的返利（最少 3 元、最高 20 元）。名额有限，送完即止。',
    )
  }
  if (!activity.enabled) return null
  const items = [...inviteeReward(activity), ...inviterReward(activity)]
  if (items.length === 0) return null
  return translate('活动期内：{items}。名额有限，送完即止。', { items: items.join(translate('；')) })
}

function inviteeReward({ inviteeBonusMicrounits }: InviteActivity): string[] {
  if (inviteeBonusMicrounits <= 0) return []
  return [translate('好友用你的码注册即得 {amount} 元', { amount: formatRewardYuan(inviteeBonusMicrounits) })]
}

function inviterReward(activity: InviteActivity): string[] {
  if (activity.inviterRebatePercent <= 0 || activity.inviterRebateMaxMicrounits <= 0) return []
  const amounts = {
    percent: activity.inviterRebatePercent,
    min: formatRewardYuan(activity.inviterRebateMinMicrounits),
    max: formatRewardYuan(activity.inviterRebateMaxMicrounits),
  }
  return [
    activity.inviteeBonusMicrounits > 0
      ? translate(
          '好友完成首次充值后，你再得充值金额 {percent}% 的返利（最少 {min} 元、最高 {max} 元）',
          amounts,
        )
      : translate(
          '好友完成首次充值后，你得充值金额 {percent}% 的返利（最少 {min} 元、最高 {max} 元）',
          amounts,
        ),
  ]
}

/** The line under the code on the card that friends get. */
export function cardNote(activity: InviteActivity | undefined): string {
  if (!activity?.enabled || activity.inviteeBonusMicrounits <= 0) {
    return translate('扫码打开新手引导，邀请码已自动填好')
  }
  const amount = formatRewardYuan(activity.inviteeBonusMicrounits)
  return translate('扫码注册即得 {amount} 元体验金', { amount })
}

/** Bare yuan with as many of two decimals as it takes: 3, 2.5, 2.05. */
function formatRewardYuan(microunits: number): string {
  const yuan = microunits / MICROUNITS_PER_YUAN
  return Number.isInteger(yuan) ? String(yuan) : yuan.toFixed(2).replace(/0$/, '')
}
