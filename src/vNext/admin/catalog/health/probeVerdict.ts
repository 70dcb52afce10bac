/*
 * Turns the raw fields of a channel check into a label and a tone. The rules are tried from top to
 * bottom and the first match wins, so their order is part of the meaning; a check that fits none
 * counts as unproven.
 */
import type { ChannelProbe } from '../../../core/api/types'
import type { ToneLabel } from './healthTables'

type Check = Partial<Pick<ChannelProbe, 'status' | 'probeType' | 'generationVerified' | 'success'>>

interface Rule extends ToneLabel {
  readonly holds: (check: Check) => boolean
}

/** The first that holds says what a check has shown. Only a generation that was seen proves one. */
const VERDICTS: readonly Rule[] = [
  {
    holds: ({ generationVerified, probeType, status, success }) =>
      generationVerified === true && probeType === 'generation' && status === 'available' && success === true,
    label: '本次生成成功',
    tone: 'ok',
  },
  {
    // Without a status, a configuration check that succeeded counts the same as configured.
    holds: ({ status, probeType, success }) =>
      status === 'configured' || (probeType === 'configuration' && !status && success === true),
    label: '只查了配置，没真试',
    tone: 'neutral',
  },
  { holds: ({ status }) => status === 'unconfigured', label: '配置未就绪', tone: 'warn' },
  { holds: ({ status }) => status === 'unreachable', label: '检查连接失败', tone: 'warn' },
  {
    // Has to stand before the general failure below, which would also match it.
    holds: ({ status, probeType }) => status === 'failed' && probeType === 'generation',
    label: '本次生成失败',
    tone: 'danger',
  },
  {
    holds: ({ status, success }) => status === 'failed' || (!status && success !== true),
    label: '检查失败',
    tone: 'danger',
  },
]

/**
 * Reached, for example, by an available status whose generation was not verified.
 */
const UNPROVEN: ToneLabel = { label: '尚未验证生成', tone: 'neutral' }

export function probeVerdict(check: Check): ToneLabel {
  const { label, tone } = VERDICTS.find(({ holds }) => holds(check)) ?? UNPROVEN
  return { label, tone }
}
