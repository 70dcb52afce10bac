import type { UsageRecord, UsageStatus } from '../../core/api/types'
import { translate } from '../../core/i18n/translate'
import { formatGroupedNumber } from '../../shell/kit/format'
import type { ChipTone } from '../../shell/kit/ui'

/** A request that simply worked needs no chip. */
export const USAGE_STATUS_CHIPS: Readonly<
  Partial<Record<UsageStatus, { readonly label: string; readonly tone: ChipTone }>>
> = {
  failed: { label: '失败', tone: 'danger' },
  cancelled: { label: '已停止', tone: 'neutral' },
  refunded: { label: '已退款', tone: 'warn' },
}

/** "1,600 输入 / 14,800 输出 / 缓存 5,182 tokens" */
export function usageTokenText(
  record: Pick<UsageRecord, 'inputTokens' | 'outputTokens' | 'cachedInputTokens' | 'cacheWriteTokens'>,
): string {
  const { inputTokens, outputTokens, cachedInputTokens, cacheWriteTokens } = record
  if (!inputTokens && !outputTokens && !cachedInputTokens && !cacheWriteTokens) {
    return translate('未记录 Token 用量')
  }
  const parts = [
    translate('{input} 输入 / {output} 输出', {
      input: formatGroupedNumber(inputTokens),
      output: formatGroupedNumber(outputTokens),
    }),
  ]
  if (cachedInputTokens) parts.push(translate('缓存 {n}', { n: formatGroupedNumber(cachedInputTokens) }))
  if (cacheWriteTokens) parts.push(translate('缓存写入 {n}', { n: formatGroupedNumber(cacheWriteTokens) }))
  return `${parts.join(' / ')} tokens`
}
