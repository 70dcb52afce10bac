// @vitest-environment jsdom
import { expect, it, vi } from 'vitest'
import type { InviteActivity, MyInvite } from '../../core/api/types'
import { BUILD_SETTINGS } from '../../core/settings'
import { laterAnswer, openTestPart } from '../../testing/openTestPart'
import { InviteSheet } from './InviteSheet'
import { buildInviteLink } from './inviteLink'
import { cardNote, inviteText, rewardText } from './inviteTexts'
import { wrapCanvasText } from './shareCard'

vi.mock('../../core/settings', async load => {
  const settings = await load<typeof import('../../core/settings')>()
  return {
    ...settings,
    BUILD_SETTINGS: { ...settings.BUILD_SETTINGS, publicHost: 'https://qichuan.example' },
  }
})

const START = `${BUILD_SETTINGS.publicHost}/start?invite=`

it.each([
  ['no address', '来找我', ' QC 1/2 ', `${START}QC%201%2F2`],
  ['no invitation in any address', '见 https://a.example/?myinvite=1。', 'QC', `${START}QC`],
  [
    'the first of two invitations, up to the Chinese comma',
    '看 https://a.example，或 https://b.example/x?a=1&invite=B，或 https://c.example/#invite=C',
    'QC',
    'https://b.example/x?a=1&invite=B',
  ],
  [
    'a full stop that may belong to it',
    '"http://b.example/?invite=B." ok',
    'QC',
    'http://b.example/?invite=B.',
  ],
  ['no code', 'https://b.example/?invite=B', ' ', null],
])('links to the invitation: %s', (_, text, code, link) => {
  expect(buildInviteLink(text, code)).toBe(link)
})

const activity = (vary: Partial<InviteActivity>): InviteActivity => ({
  enabled: true,
  inviteeBonusMicrounits: 2_500_000,
  inviterRebatePercent: 10,
  inviterRebateMinMicrounits: 2_050_000,
  inviterRebateMaxMicrounits: 20_000_000,
  ...vary,
})
const START_NOTE = '扫码打开新手引导，邀请码已自动填好'

it.each([
  [
    {},
    /^活动期内：好友用你的码注册即得 2.5 元；.*你再得充值金额 10% 的返利（最少 2.05 元、最高 20 元）。/,
    '扫码注册即得 2.5 元体验金',
  ],
  [{ inviteeBonusMicrounits: 0 }, /^活动期内：好友完成首次充值后，你得充值金额/, START_NOTE],
  [
    { inviterRebateMaxMicrounits: 0 },
    /^活动期内：好友用你的码注册即得 2.5 元。名额有限/,
    '扫码注册即得 2.5 元体验金',
  ],
  [{ inviteeBonusMicrounits: 0, inviterRebatePercent: 0 }, null, START_NOTE],
  [{ enabled: false }, null, START_NOTE],
])('promises what the campaign gives: %j', (vary, reward, note) => {
  if (reward) expect(rewardText(activity(vary))).toMatch(reward)
  else expect(rewardText(activity(vary))).toBeNull()
  expect(cardNote(activity(vary))).toBe(note)
})

it('promises friends the usual gift only while the campaign gives it', () => {
  const gift = { inviteeBonusMicrounits: 3_000_000 }
  const words = [gift, {}, { ...gift, enabled: false }].map(vary =>
    inviteText({ code: 'QC', activity: activity(vary) } as MyInvite, undefined),
  )
  expect(words.map(text => text.includes('3 元体验金'))).toEqual([true, false, false])
})

it('breaks the lines of the card between characters, but not within Latin words', () => {
  const measureText = (text: string) => ({ width: Array.from(text).length }) as TextMetrics
  const wrap = (text: string) => wrapCanvasText({ measureText }, text, 6)
  expect(wrap('扫码打开新手😀引导\n\n好')).toEqual(['扫码打开新手', '😀引导', '好'])
  expect(wrap('to get started')).toEqual(['to get', 'starte', 'd'])
  expect(wrap('get it done')).toEqual(['get it', 'done'])
})

const invite = (vary: Partial<MyInvite> = {}): MyInvite => ({
  code: 'QC-1',
  uses: 3,
  maxUses: 2,
  invitees: [],
  shareText: '',
  ...vary,
})

it('lets nobody send an invitation before its code is there, unless there is none to get', async () => {
  const answer = laterAnswer<MyInvite>()
  const mine = vi.fn(() => answer.promise)
  const appMeta = async () => ({
    latestAndroidVersion: '1',
    downloadUrl: 'https://a.example/app',
    inviteCode: '',
  })
  const page = await openTestPart(<InviteSheet open onClose={() => {}} />, {
    invites: { mine },
    meta: { appMeta },
  })
  expect(page.has('复制邀请信息')).toBe(false)

  await page.perform(() => answer.reject(new Error('offline')))
  expect(page.find('[role=dialog]').textContent).toContain('下载安装：https://a.example/app')
  expect([page.has('复制邀请信息'), page.has('我的邀请二维码')]).toEqual([true, false])

  mine.mockResolvedValue(invite())
  await page.click('重试')
  expect(page.find('[role=dialog]').textContent).toContain('已邀请 3 人 · 名额还剩 0')
  expect(page.find('[role=dialog]').textContent).toContain('邀请码：QC-1（注册时填写）')
  expect(page.has('我的邀请二维码')).toBe(true)
  await page.show(<InviteSheet open={false} onClose={() => {}} />)
  expect(mine).toHaveBeenCalledTimes(2)
})

it('offers no code for a link that is too long for one', async () => {
  const shareText = `https://a.example/?invite=${'x'.repeat(500)}`
  const mine = async () => invite({ shareText })
  const meta = { appMeta: () => new Promise<never>(() => {}) }
  const page = await openTestPart(<InviteSheet open onClose={() => {}} />, { invites: { mine }, meta })
  expect([page.has('复制邀请信息'), page.has('我的邀请二维码'), page.has('保存二维码')]).toEqual([
    true,
    false,
    false,
  ])
})
