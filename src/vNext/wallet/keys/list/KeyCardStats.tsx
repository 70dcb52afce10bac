import type { ApiKey } from '../../../core/api/types'
import { useI18n } from '../../../core/i18n/LanguageProvider'
import { formatMoney, NO_VALUE } from '../../../shell/kit/format'
import { expirySummary, formatShortDate, formatYuanShort } from '../keySummaries'
import { UsageMeter } from '../UsageMeter'

interface KeyStatProps {
  readonly label: string
  readonly value: string
  readonly look?: 'muted' | 'warn' | undefined
  readonly sub?: string | undefined
  readonly subTone?: 'warn' | 'over' | undefined
  readonly bar?: { readonly used: number; readonly limit: number } | undefined
}

const VALUE_LOOKS = { muted: 'qc-muted', warn: 'is-warn' } as const

function KeyStat({ label, value, look, sub, subTone, bar }: KeyStatProps) {
  return (
    <div>
      {label}
      <div>
        <b className={look && VALUE_LOOKS[look]}>{value}</b>
        {bar && <UsageMeter {...bar} />}
        {sub && <span className={subTone && `is-${subTone}`}>{sub}</span>}
      </div>
    </div>
  )
}

/** Today, altogether, and how long it lasts. */
export function KeyCardStats({ apiKey, isActive }: { apiKey: ApiKey; isActive: boolean }) {
  const { t } = useI18n()
  const { spentMicrounits: spent, totalLimitMicrounits: total, dailyLimitMicrounits: daily } = apiKey
  const today = apiKey.todaySpentMicrounits ?? null

  const against = (used: number, limit: number): Pick<KeyStatProps, 'sub' | 'subTone' | 'bar'> => {
    const bar = { used, limit }
    if (used >= limit) return { sub: t('已达限额'), subTone: 'over', bar }
    const left = formatYuanShort(limit - used)
    const sub = t('限 {l} · 剩 {r}', { l: formatYuanShort(limit), r: left })
    // Two lines part behind the dot, not between a word and its amount.
    return { sub: sub.replaceAll(' ', '\u00a0').replace('·\u00a0', '· '), bar }
  }
  const todaySub = () => {
    if (today === null) return daily === null ? {} : { sub: t('限 {l}', { l: formatYuanShort(daily) }) }
    return daily === null ? { sub: t('不限额') } : against(today, daily)
  }
  const isUnlimited = daily === null && total === null
  return (
    <div className="qc-keystats">
      <KeyStat
        label={t('今日消耗')}
        value={today === null ? NO_VALUE : formatMoney(today)}
        look={today === null ? 'muted' : undefined}
        {...todaySub()}
      />
      <KeyStat
        label={t('累计消耗')}
        value={formatMoney(spent)}
        {...(total === null
          ? { sub: t('不限额'), subTone: isActive && isUnlimited ? 'warn' : undefined }
          : against(spent, total))}
      />
      <Expiry expiresAt={apiKey.expiresAt} />
    </div>
  )
}

function Expiry({ expiresAt }: { expiresAt: string | null }) {
  const { t } = useI18n()
  const label = t('有效期')
  const expiry = expirySummary(expiresAt)
  if (expiry.kind === 'never' || !expiresAt) return <KeyStat label={label} value={t('永久')} look="muted" />
  if (expiry.kind === 'expired') return <KeyStat label={label} value={t('已过期')} look="warn" />
  const warning = { look: 'warn', sub: t('{n} 天后到期', { n: expiry.daysLeft }), subTone: 'warn' } as const
  return <KeyStat label={label} value={formatShortDate(expiresAt)} {...(expiry.warn && warning)} />
}
