/*
 * Loads the web search usage in one request and draws it as a card of totals, provider rows and
 * daily rows. The parts below the card fetch nothing themselves: they take the same usage object,
 * so the figures on screen come from one answer. The state of that single read decides between
 * error, skeleton and card, and its reload serves both the retry and the refresh button.
 */
import { RefreshCw } from 'lucide-react'
import type { WebSearchUsage } from '../../../core/api/types'
import { useApi } from '../../../core/contexts'
import { useI18n } from '../../../core/i18n/LanguageProvider'
import { useAsyncResource } from '../../../shell/kit/data/useAsyncResource'
import { useNow } from '../../../shell/kit/data/useNow'
import { formatCount, formatDateTime, startOfToday } from '../../../shell/kit/format'
import { BusyButton, Card, DataTable, ErrorState, Skeleton, useNarrow } from '../../../shell/kit/ui'
import { USAGE_CARD_COLUMNS, USAGE_COLUMNS } from './usageColumns'

/**
 * Gives each table row its identity, so a provider may occur only once in `byProvider`.
 */
const providerOf = ({ provider }: { readonly provider: string }) => provider

/** How much was searched, by whom and when. */
export function SearchUsageCard() {
  const { t } = useI18n()
  const api = useApi()
  // The start of today stands among the dependencies because the figures are counted by day: once
  // that value changes, the usage has to be read again.
  const read = useAsyncResource(() => api.admin.webSearchUsage(), [api, useNow(60_000, startOfToday)])
  const { data: usage } = read
  // Checked before the data, so a failed reload replaces the card even when older figures are
  // still at hand.
  if (read.status === 'error') {
    return <ErrorState title={t('用量趋势加载失败')} error={read.error} onRetry={read.reload} />
  }
  // The skeleton is only for having no data. If data is there during a later load, the card stays
  // and just its refresh button turns busy.
  if (!usage) return <Skeleton height={320} radius={16} />
  return (
    <Card
      flush
      className="qc-search-usage"
      aria-label={t('用量趋势')}
      title={t('用量趋势')}
      extra={
        <>
          <p className="qc-hint">
            {usage.total === 0
              ? t('还没有联网查询记录')
              : t('累计 {total} 次 · {userCount} 位用户 · 最近使用 {time}', {
                  total: usage.total,
                  userCount: usage.userCount,
                  time: usage.lastUsedAt ? formatDateTime(usage.lastUsedAt) : t('未知'),
                })}
          </p>
          <BusyButton
            small
            variant="ghost"
            busy={read.status === 'loading'}
            busyText={t('刷新')}
            onClick={read.reload}
          >
            <RefreshCw size={14} className="qc-icon" />
            {t('刷新')}
          </BusyButton>
        </>
      }
    >
      <UsageFigures usage={usage} />
      <div className="qc-search-tables">
        <ProviderUsage usage={usage} />
        <DailyUsage usage={usage} />
      </div>
    </Card>
  )
}

function UsageFigures({ usage }: { readonly usage: WebSearchUsage }) {
  const { t } = useI18n()
  const { today, last7d, last30d, byTrigger } = usage
  // `as const` keeps each pair a tuple; without it, label and count would both widen to string or
  // number. The labels are text keys and double as React keys, so they must differ from one
  // another.
  const figures = [
    ['今日', today],
    ['近 7 天', last7d],
    ['近 30 天', last30d],
  ] as const
  return (
    <div className="qc-search-figures">
      <dl>
        {figures.map(([label, count]) => (
          <div key={label}>
            <dt>{t(label)}</dt>
            <dd>{formatCount(count)}</dd>
          </div>
        ))}
      </dl>
      <p className="qc-hint">
        {t('手动开启 {on} 次 · 自动触发 {auto} 次', { on: byTrigger.on, auto: byTrigger.auto })}
      </p>
    </div>
  )
}

/**
 * Hands the table both column sets at once; the narrow flag chooses nothing but the label here, so
 * a change to what the cards show belongs in the column lists.
 */
function ProviderUsage({ usage }: { readonly usage: WebSearchUsage }) {
  const { t } = useI18n()
  const isNarrow = useNarrow()
  return (
    <DataTable
      label={t(isNarrow ? '分服务用量（卡片）' : '搜索服务')}
      rows={usage.byProvider}
      idOf={providerOf}
      columns={USAGE_COLUMNS}
      cardColumns={USAGE_CARD_COLUMNS}
    />
  )
}

/**
 * Shows the days in the reverse of the order in which they arrive: 1, 2, 3 becomes 3, 2, 1.
 * `toReversed` works on a copy, whereas `reverse` would turn the shared usage object around on
 * every render. The dates serve as row keys and so must be unique, and the number of days in the
 * title comes from the answer.
 */
function DailyUsage({ usage: { daily, days } }: { readonly usage: WebSearchUsage }) {
  const { t } = useI18n()
  const title = t('每日明细（近 {n} 天）', { n: days })
  return (
    <section>
      <h3>{title}</h3>
      {/* Four short columns stay a table on every screen. */}
      {/* biome-ignore lint/a11y/useSemanticElements: it is a part of the section around it */}
      <div
        role="region"
        aria-label={title}
        // biome-ignore lint/a11y/noNoninteractiveTabindex: the keyboard scrolls it
        tabIndex={0}
        className="qc-table-wrap is-sticky qc-search-daily"
      >
        <table className="qc-table" aria-label={title}>
          <thead>
            <tr>
              <th>{t('日期')}</th>
              <th className="is-num">{t('合计')}</th>
              <th className="is-num">{t('成功')}</th>
              <th className="is-num">{t('失败')}</th>
            </tr>
          </thead>
          <tbody>
            {daily.toReversed().map(({ date, total, ok, error }) => (
              <tr key={date}>
                <td>{date}</td>
                <td className="is-num">{total}</td>
                <td className="is-num">{ok}</td>
                <td className="is-num">{error}</td>
              </tr>
            ))}
          </tbody>
        </table>
      </div>
    </section>
  )
}
