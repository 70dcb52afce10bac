/*
 * Exercises the operators' policies through the whole mock API: invitations, the referral
 * campaign, the check-in settings and official presets. Each test opens its own state and a still
 * clock, so nothing carries over between tests. Some tests also reach into `state` directly, to
 * set up cases or to see that a refusal changed nothing. Several refused inputs hold two faults on
 * purpose, which pins down the order of the checks.
 */
import { expect, test } from 'vitest'
import type { ReferralConfigInput } from '../../core/api/types'
import { createStillClock } from '../engine/clock'
import { createMockQichuanApi } from '../index'
import { createDemoState } from '../state/create'

/**
 * The API gets the same `state` object that is returned, so a test sees its writes and can plant
 * data in it.
 */
function open() {
  const clock = createStillClock()
  const state = createDemoState(clock.now())
  return { clock, state, api: createMockQichuanApi({ clock, state }) }
}

test('the code of a general invitation is told once', async () => {
  const { api } = open()
  const created = await api.admin.createInvite({ modelGroupIds: ['premium'] }, 'k')
  // No code was sent, so one is made: the prefix and eight capitals or digits.
  expect(created).toMatchObject({
    label: '大众邀请码',
    maxUses: 1,
    code: expect.stringMatching(/^QC-I-[A-Z\d]{8}$/),
    modelGroups: [{ id: 'premium', name: '尊享' }],
  })
  // The list shows the same invitation with its code blanked, and newest first puts it at index 0.
  expect((await api.admin.invites()).items[0]).toEqual({ ...created, code: null })
  // A code of the operator's own is trimmed. The second call uses another key, as it is a separate
  // request.
  expect(await api.admin.createInvite({ code: ' FRIENDS ' }, 'k2')).toMatchObject({ code: 'FRIENDS' })
})

test('a user has one personal invitation at work', async () => {
  const { api, state } = open()
  const personal = state.adminInvites.find(({ kind }) => kind === 'personal')
  if (!personal) throw new Error('The demo begins with a personal invitation')
  // An invitation is not counted as its own rival, so enabling one already in force succeeds.
  expect(await api.admin.setInviteDisabled(personal.id, false)).toMatchObject({ disabledAt: null })
  expect(await api.admin.setInviteDisabled('inv-fixture-003', false)).toMatchObject({ disabledAt: null })

  // The copy keeps the creator of the first invitation, and that is what makes the two compete.
  state.adminInvites.push({ ...personal, id: 'second', disabledAt: '2026-09-01T00:00:00Z' })
  await expect(api.admin.setInviteDisabled('second', false)).rejects.toMatchObject({
    code: 'PERSONAL_INVITE_CONFLICT',
  })
  // Once the first is disabled, the second may be enabled.
  await api.admin.setInviteDisabled(personal.id, true)
  expect(await api.admin.setInviteDisabled('second', false)).toMatchObject({ disabledAt: null })

  // The two methods report a missing invitation with different codes.
  await expect(api.admin.setInviteDisabled('gone', true)).rejects.toMatchObject({ code: 'NOT_FOUND' })
  await expect(api.admin.setInviteModelGroups('gone', [])).rejects.toMatchObject({
    code: 'INVITE_NOT_FOUND',
  })
})

/**
 * A valid campaign that the cases below spoil one or two fields at a time. The bonus of
 * 100,000,000 is the highest that passes, since one more is refused. A maximum of 0 is accepted
 * although the minimum is 5,000,000, so 0 is not treated as a ceiling below the floor.
 */
const CAMPAIGN = {
  inviteeBonusMicrounits: 100_000_000,
  inviterRebatePercent: 10,
  inviterRebateMinMicrounits: 5_000_000,
  inviterRebateMaxMicrounits: 0,
}

// Where a row has two faults, the message shows which is found first: bonus before percentage,
// percentage before the minimum and maximum, those before the inviter cap, and that before the cap
// per IP.
test.each<[ReferralConfigInput, message: string]>([
  [{ inviteeBonusMicrounits: 100_000_001, inviterRebatePercent: 101 }, '金额超出可配置范围'],
  [{ inviterRebatePercent: 10.5, inviterRebateMaxMicrounits: 1 }, '返利比例需为 0–100 的整数'],
  [{ inviterRebateMaxMicrounits: 4_000_000, adminInviterCap: -1 }, '返利保底不能高于封顶'],
  [{ adminInviterCap: 100_001, perIpDailyCap: -1 }, '店主码名额 adminInviterCap 需为 0–100000 的整数'],
  [{ perIpDailyCap: 1001 }, '同 IP 24 小时发放上限 perIpDailyCap 需为 0–1000 的整数'],
])('a campaign with %j is refused', async (change, message) => {
  const { api, state } = open()
  const before = state.referralConfig
  await expect(api.admin.updateReferralConfig({ ...CAMPAIGN, ...change }, 'k')).rejects.toMatchObject({
    code: 'REFERRAL_CONFIG_INVALID',
    message,
  })
  // `toBe` compares identity, so even an equal copy put in its place would fail.
  expect(state.referralConfig).toBe(before)
})

test('a campaign keeps the caps it is not told, but not its text', async () => {
  const { api } = open()
  await api.admin.updateReferralConfig({ ...CAMPAIGN, shareText: '来 {link} 找我', perIpDailyCap: 7 }, 'k')
  expect((await api.invites.mine()).shareText).toMatch(/^来 \S+ 找我$/)
  // The second save names neither field: the cap of 7 stays, while the text is emptied.
  expect(await api.admin.updateReferralConfig(CAMPAIGN, 'k2')).toMatchObject({
    ...CAMPAIGN,
    shareText: '',
    perIpDailyCap: 7,
    adminInviterCap: 200,
  })
})

test('the check-in is changed from its latest revision only', async () => {
  const { api } = open()
  // Sends revision '1' unless the case brings its own, because `input` is spread last.
  const save = (input: Partial<Parameters<typeof api.admin.updateCheckinConfig>[0]>) =>
    api.admin.updateCheckinConfig({ expectedRevision: '1', ...input })
  await expect(save({ expectedRevision: '' })).rejects.toMatchObject({ status: 428 })
  // Both fields are out of range; the message names the multiplier, so that one is checked first.
  await expect(save({ day7Multiplier: 0, perIpDailyCap: -1 })).rejects.toMatchObject({
    code: 'CHECKIN_CONFIG_INVALID',
    message: '第 7 天倍数需为 1–10 的整数',
  })
  expect(await save({ dailyMicrounits: 5_000_000 })).toMatchObject({
    revision: '2',
    dailyMicrounits: 5_000_000,
    day7Multiplier: 3,
  })
  // Still sends revision '1' after the save raised it to 2. The multiplier is wrong as well, so
  // the conflict must be found before the ranges are checked.
  await expect(save({ day7Multiplier: 0 })).rejects.toMatchObject({ code: 'CHECKIN_CONFIG_CONFLICT' })

  // The totals are worked out from the stored check-ins, so one claim shows up without saving the
  // settings again.
  await api.checkin.claim('k')
  expect(await api.admin.checkinConfig()).toMatchObject({ todayCount: 1, monthSpentMicrounits: 5_050_000 })
})

test('official presets are edited, those of users are not touched', async () => {
  const { api, state } = open()
  const input = { kind: 'command', name: ' 起名 ', intro: '三个备选', body: '给它起三个名字：' } as const
  const created = await api.admin.createPreset(input, 'k')
  expect(created).toMatchObject({ name: '起名', official: true, sortOrder: 0, status: 'published' })
  expect((await api.admin.presets('command'))[0]).toEqual(created)

  // A null clears the intro, while the name, left out, stays.
  expect(await api.admin.updatePreset(created.id, { intro: null, status: 'hidden' })).toMatchObject({
    name: '起名',
    intro: null,
    status: 'hidden',
  })
  // The empty name would be refused too, so this shows that the model is checked first.
  await expect(api.admin.updatePreset(created.id, { defaultModel: 'gone', name: '' })).rejects.toMatchObject({
    code: 'MODEL_NOT_FOUND',
  })
  // 17 characters, one more than allowed.
  await expect(api.admin.updatePreset(created.id, { name: 'x'.repeat(17) })).rejects.toMatchObject({
    message: '名字最长 16 字',
  })

  // Giving the preset an owner takes it out of the operators' reach, though its `official` flag is
  // still true.
  state.presets = state.presets.map(preset =>
    preset.id === created.id ? { ...preset, ownerUserId: state.me.id } : preset,
  )
  expect((await api.admin.presets()).map(({ id }) => id)).not.toContain(created.id)
  await expect(api.admin.deletePreset(created.id)).rejects.toMatchObject({ message: '预设不存在' })
})
