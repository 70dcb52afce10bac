import { ChevronDown, TriangleAlert } from 'lucide-react'
import { useState } from 'react'
import type { CacheWriteBilling, CacheWriteUsage } from '../core/api/types'
import { useI18n } from '../core/i18n/LanguageProvider'
import { translate } from '../core/i18n/translate'
import { formatGroupedNumber, formatPerMillion } from '../shell/kit/format'
import './cacheWriteBilling.css'
import { CACHE_WRITE_WARNINGS } from './usage/cacheWriteWarnings'

/** Long lists put away what is out of sight: a bill that was open is open again when it comes back. */
const openBills = new WeakSet<CacheWriteUsage>()

/** How the prompt-cache writes of a request were charged; nothing where there were none. */
export function CacheWriteBillingDetails({ usage }: { usage: CacheWriteUsage }) {
  const { t } = useI18n()
  const [wasOpen] = useState(() => openBills.has(usage))
  if (!hasCacheWrites(usage)) return null
  const { cacheWrite5mTokens, cacheWrite1hTokens, cacheWriteBilling } = usage
  return (
    <details
      className="qc-bill"
      open={wasOpen}
      onToggle={({ currentTarget: { open } }) => (open ? openBills.add(usage) : openBills.delete(usage))}
    >
      <summary>
        {t('缓存写入计费明细')}
        <ChevronDown size={14} className="qc-icon" />
      </summary>
      <ul>
        <li>
          {t('报告的写入时长：5分钟 {five} / 1小时 {hour} tokens', {
            five: countText(cacheWrite5mTokens),
            hour: countText(cacheWrite1hTokens),
          })}
        </li>
        {cacheWriteBilling ? (
          <BillingLines billing={cacheWriteBilling} />
        ) : (
          <li>{t('历史缓存计费档未记录，不推定为5分钟或1小时')}</li>
        )}
      </ul>
    </details>
  )
}

function BillingLines({ billing }: { billing: CacheWriteBilling }) {
  const { t } = useI18n()
  const { explicit1h, billed1hTokens, unclassifiedTokens } = billing
  const warning = billing.warning && CACHE_WRITE_WARNINGS[billing.warning]
  return (
    <>
      <li>{t('本次选择：{tier}', { tier: t(explicit1h ? '1小时缓存' : '默认缓存档') })}</li>
      <li>
        {t('默认档计费 {n} tokens · {price}', {
          n: countText(billing.billedDefaultTokens),
          price: priceText(billing.defaultPricePerMillionMicrounits),
        })}
      </li>
      {(explicit1h || billed1hTokens > 0) && (
        <li>
          {t('1小时档计费 {n} tokens · {price}', {
            n: countText(billed1hTokens),
            price: priceText(billing.oneHourPricePerMillionMicrounits),
          })}
        </li>
      )}
      {unclassifiedTokens > 0 && (
        <li>{t('未说明时长：{n} tokens', { n: formatGroupedNumber(unclassifiedTokens) })}</li>
      )}
      {warning && (
        <li className="is-warn">
          <TriangleAlert size={14} className="qc-icon" />
          {t(warning)}
        </li>
      )}
    </>
  )
}

const hasCacheWrites = ({ cacheWriteBilling: billing, ...usage }: CacheWriteUsage): boolean =>
  Boolean(
    usage.cacheWriteTokens ||
      usage.cacheWrite5mTokens ||
      usage.cacheWrite1hTokens ||
      billing?.explicit1h ||
      billing?.billedDefaultTokens ||
      billing?.billed1hTokens,
  )

const countText = (tokens: number | null | undefined): string =>
  tokens == null ? translate('未知') : formatGroupedNumber(tokens)

const priceText = (microunits: number | null | undefined): string =>
  microunits == null ? translate('未知') : formatPerMillion(microunits)
