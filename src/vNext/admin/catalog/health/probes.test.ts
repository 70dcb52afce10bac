/*
 * Pins down how a channel check is worded and how a model probe is priced before it is sent. The
 * first table feeds partial checks to probeVerdict and compares labels. The later tests go from
 * the channels of a model to a route count, from there to a cost in micro-yuan, and last to the
 * text of the question.
 */
import { expect, it } from 'vitest'
import type { ChannelProbe } from '../../../core/api/types'
import { translate } from '../../../core/i18n/translate'
import { adminModel, modelHealthItem } from '../../../testing/records/models'
import { probeConfirmText, probeCostEstimate, probeRouteCount } from './probeCost'
import { probeVerdict } from './probeVerdict'

const PROVEN = {
  generationVerified: true,
  probeType: 'generation',
  status: 'available',
  success: true,
} as const

// The word for success needs generationVerified besides success: without it the check reads as not
// yet verified. Status "configured" outranks success: false, while a failed check of type
// "configuration" reads as a plain failure.
it.each<[Partial<ChannelProbe>, string]>([
  [PROVEN, '本次生成成功'],
  [{ ...PROVEN, generationVerified: false }, '尚未验证生成'],
  [{ success: true }, '尚未验证生成'],
  [{ status: 'configured', success: false }, '只查了配置，没真试'],
  [{ probeType: 'configuration', success: true }, '只查了配置，没真试'],
  [{ probeType: 'configuration', success: false }, '检查失败'],
  [{ status: 'unconfigured' }, '配置未就绪'],
  [{ status: 'unreachable' }, '检查连接失败'],
  [{ status: 'failed', probeType: 'generation' }, '本次生成失败'],
  [{ status: 'failed' }, '检查失败'],
  [{ success: false }, '检查失败'],
])('a check with %j reads "%s"', (check, label) => expect(probeVerdict(check).label).toBe(label))

const priced = (input: number, output: number) =>
  adminModel({
    capabilities: ['text'],
    inputPricePerMillionMicrounits: input,
    outputPricePerMillionMicrounits: output,
  })

it('a probe calls the enabled channels, and rounds their cost up once', () => {
  const channels = ['甲', '乙（已停用）']
  expect(probeRouteCount({ channels })).toBe(1)
  expect(probeRouteCount({ channels, enabledRouteCount: 3 })).toBe(3)
  // Without listed channels the count is 0, whatever enabledRouteCount says.
  expect(probeRouteCount({ channels: [], enabledRouteCount: 3 })).toBe(0)

  expect(probeCostEstimate(3, priced(2_000_000, 8_000_000))).toBe(1800)
  // One route costs 123.4567, two cost 246.9134, which rounds up to 247. Rounding per route would
  // give 124 twice, so 248.
  expect(probeCostEstimate(2, priced(1_234_567, 0))).toBe(247)
  expect(probeCostEstimate(2, priced(0, 0))).toBeNull()
  expect(probeCostEstimate(2, adminModel({ capabilities: ['image'] }))).toBeNull()
})

it('the question before a probe names its cost, or says that there is none', () => {
  const ask = (channels: string[], model?: ReturnType<typeof adminModel>) =>
    probeConfirmText(modelHealthItem({ displayName: 'GLM', channels }), model, translate)
  expect(ask(['甲'], priced(75_000_000, 150_000_000))).toContain('1 条启用渠道各一次，约 ¥0.015（')
  // This comes to 9,999 micro-yuan, one short of the 10,000 that make ¥0.01.
  expect(ask(['甲'], priced(99_990_000, 0))).toContain('约 不到 ¥0.01（')
  expect(ask(['甲'], priced(100_000_000, 0))).toContain('约 ¥0.01（')
  expect(ask(['甲'])).toContain('通常不到一分钱')
  expect(ask([], priced(1, 1))).toContain('不会调用任何上游')
  expect(ask([], adminModel({ capabilities: ['video'] }))).toContain('不产生生成费')
})
