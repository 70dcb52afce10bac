/*
 * Tests the role-play desk of the console together with the users' side of the same API. Both work
 * on one state, so a change made as admin is checked by what a user then reads, and a user's
 * publish request by what the admin finds. Settings, paging, official cards, sound, rejections and
 * batches each get a fresh state.
 */
import { expect, test } from 'vitest'
import type { RoleplaySettingsPatch } from '../../core/api/types'
import type { MockScenarioId } from '../../core/demo/scenarios'
import { createStillClock } from '../engine/clock'
import { createMockQichuanApi } from '../index'
import { createDemoState } from '../state/create'

function open(scenario: MockScenarioId = 'normal') {
  const clock = createStillClock()
  const state = createDemoState(clock.now())
  const { admin, roleplay } = createMockQichuanApi({ clock, state, getScenario: () => scenario })
  return { clock, state, admin, roleplay }
}

test.each<[RoleplaySettingsPatch, string, string]>([
  [
    { ttsPricePerKcharMicrounits: 200_000 },
    'PRICE_BELOW_FLOOR',
    '语音售价 ¥0.2/千字 低于保护价 ¥0.231/千字（成本 ¥0.154 × 1.5）',
  ],
  [
    { ttsPricePerKcharMicrounits: 1.5, allowBelowCost: true },
    'INVALID_ROLEPLAY_TTS_PRICE',
    'ttsPricePerKcharMicrounits 必须是非负整数微元',
  ],
])('a bad voice price changes no setting', async (patch, code, message) => {
  const { admin, state } = open()
  const refused = { status: 400, code, message }
  // Sends a valid change along with the bad price: enabled must still be true afterwards, so the
  // price has to be checked before anything is stored. The second row also shows that
  // allowBelowCost lifts the floor but not the rule of whole microunits.
  await expect(admin.updateRoleplaySettings({ enabled: false, ...patch })).rejects.toMatchObject(refused)
  expect(state.roleplay.settings).toMatchObject({ enabled: true, ttsPricePerKcharMicrounits: 300_000 })
})

test('settings are kept tidy, and the users see them', async () => {
  const { admin, roleplay } = open()
  // Exactly the floor, 154,000 × 1.5 = 231,000, needs no confirmation; one microunit less, in the
  // next call, does.
  await admin.updateRoleplaySettings({ ttsPricePerKcharMicrounits: 231_000 })
  // Names are trimmed, blanks dropped and doubles merged, a blank default becomes null, and a text
  // of 90 characters is cut to 80.
  const saved = await admin.updateRoleplaySettings({
    enabled: false,
    ttsPricePerKcharMicrounits: 230_999,
    allowBelowCost: true,
    allowedModels: [' gpt-5.6-turbo', '', 'gpt-5.6-turbo'],
    defaultModel: ' ',
    modelBlurbs: { ' gpt-5.6-turbo ': ` ${'稳'.repeat(90)} `, empty: ' ' },
  })
  expect(saved).toMatchObject({ ttsCostPerKcharMicrounits: 154_000, ttsPriceFloorMicrounits: 231_000 })
  // The confirmation belongs to the call and must not be kept as a setting.
  expect(saved).not.toHaveProperty('allowBelowCost')
  expect(await roleplay.status()).toMatchObject({
    enabled: false,
    scriptsEnabled: false,
    tts: { pricePerKcharMicrounits: 230_999 },
    allowedModels: ['gpt-5.6-turbo'],
    defaultModel: null,
    modelBlurbs: { 'gpt-5.6-turbo': '稳'.repeat(80) },
  })
  await expect(roleplay.setModelPreference('deepseek-v3.2')).rejects.toMatchObject({
    code: 'ROLEPLAY_MODEL_NOT_ALLOWED',
  })
})

test('the library pages through every card, also while new ones arrive', async () => {
  const { admin } = open('forbidden')
  const first = await admin.roleplayCards('script', { limit: 2 })
  expect(first.items.map(({ id }) => id)).toEqual(['rp-demo-11', 'rp-demo-12'])
  // Arrives between two pages: it must neither repeat nor push out a card on the next page, yet it
  // counts in the total of 6.
  await admin.createRoleplayCard({ type: 'script', name: '新剧本' }, 'k')
  // A limit of 0 does not mean an empty page; the three remaining cards come back.
  const rest = await admin.roleplayCards('script', { cursor: first.nextCursor ?? '', limit: 0 })
  expect(rest.items.map(({ id }) => id)).toEqual(['rp-demo-21', 'rp-demo-22', 'rp-demo-23'])
  expect(rest).toMatchObject({ nextCursor: null, total: 6 })

  const hidden = await admin.roleplayCards('character', { status: 'hidden', q: ' 样卡 ' })
  expect(hidden.items.map(({ id }) => id)).toEqual(['rp-demo-04'])
  await expect(admin.roleplayCards('script', { cursor: '1|2026' })).rejects.toMatchObject({
    code: 'INVALID_CURSOR',
  })
})

test('an official card is made once, unseen, and published by hand', async () => {
  const { admin, roleplay } = open()
  // Both calls send the same key and body, so the second must return the first card instead of
  // making another. The order of -1 puts the card at the head of the plaza.
  const create = () => admin.createRoleplayCard({ name: '阿宁', sortOrder: -1 }, 'k')
  const card = await create()
  expect(card).toMatchObject({ official: true, owner: null, status: 'hidden', firstMes: '（未填开场白）' })
  expect(await create()).toEqual(card)
  await admin.updateRoleplayCard(card.id, { status: 'published' })
  // Sends no status, so the card has to stay published.
  await admin.updateRoleplayCard(card.id, { intro: '改过' })
  expect((await roleplay.plaza('character'))[0]).toMatchObject({ id: card.id, intro: '改过' })
})

test('a greeting is generated or uploaded as sound', async () => {
  const { admin, roleplay, clock } = open()
  const card = await admin.generateRoleplayGreetingAudio('rp-demo-01', 'alex')
  // The operation awaits begin and then write, and two waits are expected in this order.
  expect(clock.waits).toEqual([900, 600])
  expect(card).toMatchObject({ voiceId: 'alex', greetingAudioMime: 'audio/wav', status: 'published' })
  expect((await roleplay.mediaContent('rp-demo-01', 'greeting')).size).toBeGreaterThan(1000)
  // A picture sent as a greeting has to fail the sound check.
  const picture = 'data:image/png;base64,iVBORw0KGgo='
  await expect(admin.uploadRoleplayMedia('rp-demo-01', 'greeting', picture)).rejects.toMatchObject({
    message: '开场白语音必须是 mp3/wav',
  })
})

test('a rejection needs a reason, which the owner reads', async () => {
  const { admin, roleplay } = open()
  // The request does not exist either, so this fixes that the reason is checked first.
  await expect(admin.rejectRoleplayPublishRequest('none', ' ')).rejects.toMatchObject({
    code: 'ROLEPLAY_REJECT_NEEDS_NOTE',
  })
  await roleplay.attest()
  const script = await roleplay.createScript({ name: '雪夜', scriptText: '【世界】雪' })
  await roleplay.requestPublish(script.id)
  const [request] = await admin.roleplayPublishRequests()
  expect(request).toMatchObject({ content: { id: script.id }, scriptText: '【世界】雪' })
  await admin.rejectRoleplayPublishRequest(request?.id ?? '', ' 太短 ')
  // Without an argument only pending requests are listed, so a settled one disappears.
  expect(await admin.roleplayPublishRequests()).toEqual([])
  expect(await roleplay.detail(script.id)).toMatchObject({
    status: 'hidden',
    publishRequest: { status: 'rejected', note: '太短' },
  })
})

test('a batch answers for each card', async () => {
  const { admin } = open()
  // An unknown id is reported in its place and does not stop the others.
  expect(await admin.batchRoleplayCards(['rp-demo-01', 'none'], 'hide')).toEqual([
    { id: 'rp-demo-01', ok: true },
    { id: 'none', ok: false, error: '内容不存在' },
  ])
  await admin.batchRoleplayCards(['rp-demo-02'], 'delete')
  // The two hidden characters are the one hidden above and rp-demo-04, hidden from the start; the
  // deleted card counts nowhere.
  expect(await admin.roleplayOverview()).toMatchObject({
    characters: { published: 1, hidden: 2 },
    scripts: { published: 5, hidden: 0, ugc: 0 },
  })
})
