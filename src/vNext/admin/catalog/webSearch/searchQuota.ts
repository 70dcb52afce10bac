import type { WebSearchQuota } from '../../../core/api/types'
import { translate } from '../../../core/i18n/translate'

/** So few searches left call for attention. */
const LOW_REMAINING = 50

export const isLow = (remaining: number | null): boolean => remaining !== null && remaining <= LOW_REMAINING

/** The count that a field holds: up to eight digits, or null. */
export function parseRemaining(text: string): number | null {
  const digits = text.trim()
  return /^\d{1,8}$/.test(digits) ? Number(digits) : null
}

/** What is left at a provider, in a few words. */
export function quotaBadgeText({ kind, remaining, officialError }: WebSearchQuota): string {
  if (remaining === null) return translate(officialError ? '官方余量查询失败' : '剩余次数未知')
  return translate(kind === 'official' ? '剩余 {n} 次' : '剩余约 {n} 次', { n: remaining })
}

/** The facts beside an official figure, as far as the provider tells them. */
export function officialFacts({ plan, limit, usage }: NonNullable<WebSearchQuota['official']>): string {
  return [
    translate('Tavily 官方实时'),
    plan && translate('套餐 {plan}', { plan }),
    limit !== null && usage !== null && translate('本周期已用 {usage} / {limit}', { usage, limit }),
  ]
    .filter(Boolean)
    .join(' · ')
}
