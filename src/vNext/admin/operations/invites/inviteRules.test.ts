import { describe, expect, it } from 'vitest'
import type { ReferralConfig } from '../../../core/api/types'
import { changedNames } from '../../../shell/kit/data/mergeChanges'
import { CAMPAIGN_FIELDS, type CampaignForm, campaignFormOf, readCampaignForm } from './campaignForm'
import { inviteStatusChip } from './inviteStatus'
import { EMPTY_INVITE_FORM, type NewInviteForm, readNewInviteForm } from './newInviteForm'
import { renderShareText } from './shareText'

const NOW = Date.parse('2026-07-13T00:00:00Z')
const past = '2026-07-12T00:00:00Z'

it.each([
  [{ disabledAt: past, expiresAt: past }, '已停用'],
  [{ expiresAt: past, uses: 50 }, '已过期'],
  [{ expiresAt: '2026-07-13T00:00:00Z' }, '已过期'],
  [{ uses: 50 }, '已用完'],
  [{ expiresAt: '2026-07-13T00:00:01Z', uses: 49 }, '生效中'],
])('a code with %j is %s', (vary, label) => {
  const fresh = { disabledAt: null, expiresAt: null, uses: 0, maxUses: 50 }
  expect(inviteStatusChip({ ...fresh, ...vary }, NOW).label).toBe(label)
})

describe('the text that users copy', () => {
  const values = { code: '$&{link}', link: 'https://a.b/', bonus: '2.5' }
  const template = '来\n送 {bonus} 元\n{code}，{other}，{code}\n'

  it('fills every placeholder that it knows', () => {
    expect(renderShareText(template, { ...values, code: '$&', isBonusOn: true })).toBe(
      '来\n送 2.5 元\n$&，{other}，$&',
    )
  })

  it('leaves out the lines about a bonus that there is not', () => {
    expect(renderShareText('{bonus}\n来 {link}', { ...values, isBonusOn: false })).toBe('来 https://a.b/')
  })
})

describe('the campaign form', () => {
  const config: ReferralConfig = {
    enabled: true,
    inviteeBonusMicrounits: 2_500_000,
    inviterRebatePercent: 10,
    inviterRebateMinMicrounits: 3_000_000,
    inviterRebateMaxMicrounits: 20_000_000,
    shareText: '',
    shareTextDefault: '来',
    budgetMicrounits: 1,
    perInviterCap: 10,
    adminInviterCap: 200,
    perIpDailyCap: 3,
    spentMicrounits: 0,
    remainingMicrounits: 1,
    signupGrantCount: 0,
    rebateGrantCount: 0,
  }
  const form = campaignFormOf(config)

  it('leaves out caps that the backend does not offer', () => {
    const { adminInviterCap, perIpDailyCap, ...older } = config
    expect(readCampaignForm(form, config).input).toMatchObject({
      inviteeBonusMicrounits: 2_500_000,
      adminInviterCap,
      perIpDailyCap,
    })
    expect(Object.keys(readCampaignForm(campaignFormOf(older), older).input ?? {})).toHaveLength(5)
  })

  it.each<[Partial<CampaignForm>, string | undefined]>([
    [{ bonus: '100' }, undefined],
    [{ bonus: '100.01' }, '受邀注册赠金需为 0–100 元（最多两位小数）'],
    [{ bonus: '' }, '受邀注册赠金需为 0–100 元（最多两位小数）'],
    [{ percent: '100.0' }, '返利比例需为 0–100 的整数'],
    [{ min: '201' }, '返利保底需为 0–200 元'],
    [{ max: 'x' }, '返利封顶需为 0–200 元'],
    [{ min: '5', max: '0' }, undefined],
    [{ min: '5', max: '3' }, '返利保底不能高于封顶'],
    [{ adminCap: '100001' }, '店主码名额需为 0–100000 的整数'],
    [{ adminCap: '0000000001' }, '店主码名额需为 0–100000 的整数'],
    [{ ipCap: '1001' }, '同 IP 24 小时发放上限需为 0–1000 的整数'],
  ])('with %j says: %s', (change, fault) => {
    expect(readCampaignForm({ ...form, ...change }, config).fault).toBe(fault)
  })

  it.each<[Partial<CampaignForm>, boolean]>([
    [{ bonus: '2.50', shareText: ' ' }, false],
    [{ bonus: '2.51' }, true],
    [{ bonus: '' }, true],
  ])('with %j holds something unsaved: %s', (change, isEdited) => {
    expect(changedNames(CAMPAIGN_FIELDS, form, { ...form, ...change }).length > 0).toBe(isEdited)
  })
})

describe('the form for a new code', () => {
  it('sends only what was filled in', () => {
    expect(readNewInviteForm(EMPTY_INVITE_FORM).input).toEqual({ maxUses: 50 })
    expect(
      readNewInviteForm({ ...EMPTY_INVITE_FORM, label: ' 八月 ', expiry: '2026-08-31', groupIds: ['b', 'a'] })
        .input,
    ).toEqual({
      label: '八月',
      maxUses: 50,
      expiresAt: '2026-08-31T15:59:59.999Z',
      modelGroupIds: ['b', 'a'],
    })
  })

  const codeFault = '自定义码限 6–64 位字母/数字/连字符，首尾不能是连字符'
  const dayFault = '「有效期至」日期格式不对（需 YYYY-MM-DD），请重新选择'
  it.each<[Partial<NewInviteForm>, string | undefined]>([
    [{ maxUses: '10001' }, '使用上限需为 1–10000 的整数'],
    [{ code: 'abc-12' }, undefined],
    [{ code: 'abc12' }, codeFault],
    [{ code: 'abcdef-' }, codeFault],
    [{ code: 'abc_def' }, codeFault],
    [{ code: 'a'.repeat(65) }, codeFault],
    [{ isExpiryIncomplete: true }, dayFault],
    [{ expiry: '2026-02-30' }, dayFault],
  ])('with %j says: %s', (change, fault) => {
    expect(readNewInviteForm({ ...EMPTY_INVITE_FORM, ...change }).fault).toBe(fault)
  })
})
