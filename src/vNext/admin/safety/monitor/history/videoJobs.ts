import type { ModeratedVideo } from '../../../../core/api/types'
import { formatMoney } from '../../../../shell/kit/format'
import type { ChipTone } from '../../../../shell/kit/ui'

interface VideoStatus {
  readonly label: string
  readonly tone: ChipTone
  /** In place of the price. */
  readonly cost?: string
}

const VIDEO_STATUSES = {
  succeeded: { label: '已出片', tone: 'ok' },
  processing: { label: '生成中', tone: 'neutral' },
  rejected: { label: '提交被拒', tone: 'danger', cost: '未扣费' },
  failed: { label: '生成失败', tone: 'danger', cost: '已退款' },
} as const satisfies Record<ModeratedVideo['status'], VideoStatus>

/** A status that came after this version is none of the good ones. */
const UNKNOWN_STATUS: VideoStatus = { label: '生成失败', tone: 'danger' }

export const videoStatusOf = (status: ModeratedVideo['status']): VideoStatus =>
  VIDEO_STATUSES[status] ?? UNKNOWN_STATUS

/** What the user paid: an amount, or a text key. Null while nobody knows. */
export function videoCostOf({ status, costMicrounits }: ModeratedVideo): string | null {
  const { cost } = videoStatusOf(status)
  return cost ?? (costMicrounits === null ? null : formatMoney(costMicrounits))
}

const ERROR_TEXTS = new Map([
  ['UPSTREAM_REJECTED', '上游直接拒绝了提交（常见于上游余额不足或内容被拒），任务未建立'],
  ['UPSTREAM_ERROR', '上游临时故障，任务未建立'],
])

/** Why there is no clip: the backend's own words, or a text key. */
export function videoErrorOf({ status, errorMessage, errorCode }: ModeratedVideo): string | null {
  if (status === 'succeeded') return null
  return errorMessage ?? (errorCode && (ERROR_TEXTS.get(errorCode) ?? errorCode))
}
