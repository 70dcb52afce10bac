import type { BillingAudit } from '../../../core/api/types'
import { translate } from '../../../core/i18n/translate'
import { formatGroupedNumber, formatMoney } from '../../../shell/kit/format'
import { AUDIT_USAGE_SOURCE_LABELS } from './usageTexts'

/** What is known of the purchase behind a request, line by line after the cost. */
export function purchaseLines({ cost, usage, upstream }: BillingAudit): string[] {
  const { deliveryCostEstimatedMicrounits: delivery } = cost
  const { supplier, channelId, group, supplierGroup, channelGroup, model, requestId } = upstream
  return [
    ...(delivery == null
      ? []
      : [translate('交付部分采购估算：{price}；不是全部尝试的总费用', { price: formatMoney(delivery) })]),
    labelled('用量来源', translate(AUDIT_USAGE_SOURCE_LABELS[usage.source ?? 'unknown'] ?? '未知')),
    [labelled('供应商', supplier), labelled('渠道', channelId), labelled('网关计费组', group)].join(' · '),
    ...(supplierGroup ? [labelled('供应商计费组', supplierGroup)] : []),
    ...(channelGroup ? [labelled('线路所属组', channelGroup)] : []),
    labelled('上游模型', model),
    labelled('上游请求编号', requestId || translate('缺失')) +
      translate('（{note}）', { note: translate('供关联日志，仍需与供应商账单核对') }),
    labelled(
      '缓存写入',
      `5min ${countText(usage.cacheWrite5mTokens)} / 1h ${countText(usage.cacheWrite1hTokens)} tokens`,
    ),
  ]
}

/** The evidence as it arrived; the backend has taken out what is secret. */
export function auditEvidence({ usage, upstream }: BillingAudit): string {
  // What is undefined leaves no trace in JSON.
  const evidence = {
    usage: usage.raw ?? undefined,
    audio: usage.audio ?? undefined,
    requests: upstream.requests ?? undefined,
  }
  return JSON.stringify(evidence, null, 2)
}

export const labelled = (label: string, value: string | number | null | undefined): string =>
  translate('{label}：{value}', {
    label: translate(label),
    value: value === null || value === undefined || value === '' ? translate('未知') : value,
  })

const countText = (tokens: number | null | undefined): string =>
  tokens == null ? translate('未知') : formatGroupedNumber(tokens)
