import { KeyRound } from 'lucide-react'
import { useApi } from '../../core/contexts'
import { useI18n } from '../../core/i18n/LanguageProvider'
import { useAsyncResource } from '../../shell/kit/data/useAsyncResource'
import { useNow } from '../../shell/kit/data/useNow'
import { formatDate, startOfToday } from '../../shell/kit/format'
import { routeHref } from '../../shell/kit/routing/route'
import { buttonClass, Card, Screen, Skeleton } from '../../shell/kit/ui'
import { SpotlightDot } from '../../shell/kit/ui/SpotlightDot'
import { ConsoleBalanceCard } from './ConsoleBalanceCard'
import { ConsoleTop } from './ConsoleTop'
import { CostChartSummary, CostTrend } from './CostTrend'
import './consolePages.css'
import { useBalanceNews } from '../../shell/kit/data/balanceNews'
import { SkeletonRows } from '../../shell/kit/ui/SkeletonRows'
import { ConsoleBlock, ConsoleLoadErrors, ConsoleOutdated, failedLoads, reloadAll } from './ConsoleBlock'
import { MoreLink } from './MoreLink'
import { OverviewKeys } from './OverviewKeys'
import { RecentRequests } from './RecentRequests'
import { TodayFigures } from './TodayFigures'

const TREND_DAYS = 30
const RECENT_REQUESTS = 5
const KEEP_DATA = { keepDataOnError: true }

/** The balance, what the last month cost, and the latest that happened. */
export function ConsoleOverviewPage() {
  const { t } = useI18n()
  const api = useApi()
  const today = useNow(60_000, startOfToday)
  const wallet = useAsyncResource(() => api.wallet.get(), [api], KEEP_DATA)
  const overview = useAsyncResource(() => api.usage.overview(), [api, today], KEEP_DATA)
  const daily = useAsyncResource(() => api.usage.daily(TREND_DAYS), [api, today], KEEP_DATA)
  const keys = useAsyncResource(() => api.apiKeys.list(), [api], KEEP_DATA)
  const requests = useAsyncResource(() => api.usage.list({ limit: RECENT_REQUESTS }), [api], KEEP_DATA)
  const resources = [wallet, overview, daily, keys, requests]
  const failures = failedLoads(resources)
  useBalanceNews(() => reloadAll(resources))

  return (
    <Screen
      header={
        <ConsoleTop title={t('概览')} sub={<Day time={today} />}>
          <a className={buttonClass({ variant: 'ghost', small: true })} href={routeHref('/keys')}>
            <KeyRound size={15} className="qc-icon" />
            {t('创建密钥')}
          </a>
          <a className={buttonClass({ variant: 'primary', small: true })} href={routeHref('/wallet')}>
            {t('充值')}
          </a>
        </ConsoleTop>
      }
    >
      <ConsoleLoadErrors failures={failures} />
      <ConsoleOutdated resources={resources} />

      <div className="qc-duo">
        <ConsoleBlock
          state={wallet}
          failures={failures}
          skeleton={<Skeleton height="100%" radius={14} style={{ minHeight: 190 }} />}
          errorTitle={t('余额加载失败')}
          inCard
        >
          {wallet => <ConsoleBalanceCard wallet={wallet} />}
        </ConsoleBlock>
        <Card
          className="qc-console-trend"
          aria-label={t('消耗趋势')}
          title={t('消耗趋势')}
          extra={
            <>
              <span className="qc-hint">{t('近 {days} 日 · 单位 元', { days: TREND_DAYS })}</span>
              <MoreLink to="/dashboard">{t('数据看板')}</MoreLink>
            </>
          }
        >
          <ConsoleBlock state={daily} failures={failures} skeleton={<Skeleton height={209} radius={8} />}>
            {({ days }) => (
              <CostTrend days={days}>
                <CostChartSummary days={days} />
              </CostTrend>
            )}
          </ConsoleBlock>
        </Card>
      </div>

      <ConsoleBlock
        state={overview}
        failures={failures}
        skeleton={<SkeletonRows count={4} height={105} narrowHeight={100} radius={14} className="qc-kpis" />}
        errorTitle={t('统计加载失败')}
        amongOthers={null}
        inCard
      >
        {figures => <TodayFigures figures={figures} />}
      </ConsoleBlock>

      <div className="qc-duo is-tables">
        <Card
          flush
          className="qc-console-keys"
          title={t('我的密钥')}
          extra={
            <MoreLink to="/keys">
              {t('管理')}
              <SpotlightDot feature="apikeys-redesign" />
            </MoreLink>
          }
        >
          <ConsoleBlock
            state={keys}
            failures={failures}
            skeleton={<SkeletonRows count={2} height={52} radius={8} />}
          >
            {keys => <OverviewKeys keys={keys} />}
          </ConsoleBlock>
        </Card>
        <Card flush title={t('最近请求')} extra={<MoreLink to="/usage">{t('查看全部')}</MoreLink>}>
          <ConsoleBlock
            state={requests}
            failures={failures}
            skeleton={<SkeletonRows count={RECENT_REQUESTS} height={34} radius={6} />}
          >
            {({ items }) => <RecentRequests records={items} keys={keys.data} />}
          </ConsoleBlock>
        </Card>
      </div>
    </Screen>
  )
}

const WEEKDAY_NAMES = ['周日', '周一', '周二', '周三', '周四', '周五', '周六'] as const

function Day({ time }: { time: number }) {
  const { t } = useI18n()
  const date = new Date(time)
  return (
    <time dateTime={formatDate(date.toISOString())}>
      {t('{month} 月 {day} 日 {weekday}', {
        month: date.getMonth() + 1,
        day: date.getDate(),
        weekday: t(WEEKDAY_NAMES[date.getDay()] ?? ''),
      })}
    </time>
  )
}
