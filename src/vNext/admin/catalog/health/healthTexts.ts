import type { ModelHealthItem, ModelStatusChange } from '../../../core/api/types'
import { translate } from '../../../core/i18n/translate'
import { formatDuration, formatPercent, NO_VALUE } from '../../../shell/kit/format'
import { relativeTimeKey, SENTINEL_SOURCE } from '../rules/shelfStatus'

/** How long ago something in the window was, if it was. */
export function healthRelativeTime(iso: string | null | undefined, t = translate): string {
  if (!iso) return t('窗口内无请求')
  const { key, vars } = relativeTimeKey(iso)
  return t(key, vars)
}

export const rateText = ({ successRate }: Pick<ModelHealthItem, 'successRate'>): string =>
  successRate === null ? NO_VALUE : formatPercent(successRate)

export const durationText = (ms: number | null): string => (ms === null ? NO_VALUE : formatDuration(ms))

/** Who put a model where it stands on the shelf, when, and why. */
export function statusChangeText({ source, at, note }: ModelStatusChange): string {
  const { key, vars } = relativeTimeKey(at)
  return [
    translate(source === SENTINEL_SOURCE ? '哨兵自动' : '人工'),
    translate(key, vars),
    note && translate(note),
  ]
    .filter(Boolean)
    .join(' · ')
}
