import { useState } from 'react'
import { useApi } from '../../core/contexts'
import { useI18n } from '../../core/i18n/LanguageProvider'
import { useAsyncResource } from '../../shell/kit/data/useAsyncResource'
import { useNow } from '../../shell/kit/data/useNow'
import { startOfToday } from '../../shell/kit/format'
import { routeHref } from '../../shell/kit/routing/route'
import {
  BlockLoadError,
  buttonClass,
  Card,
  classes,
  RefreshingBadge,
  resourceFlags,
  Screen,
  Skeleton,
  StateBlock,
} from '../../shell/kit/ui'
import { SpotlightDot } from '../../shell/kit/ui/SpotlightDot'
import { ConsoleTop } from './ConsoleTop'
import { ChatLink, CostTrend } from './CostTrend'
import './consolePages.css'
import { useBalanceNews } from '../../shell/kit/data/balanceNews'
import { SkeletonRows } from '../../shell/kit/ui/SkeletonRows'
import { ConsoleBlock, ConsoleLoadErrors, ConsoleOutdated, failedLoads, reloadAll } from './ConsoleBlock'
import { DashboardKpis } from './DashboardKpis'
import { DASHBOARD_DAY_RANGES, type DashboardDays } from './figures'
import { UsageByKeyTable, UsageByModelTable } from './UsageTables'

const CHART_HEIGHT = 260
const KEEP_DATA = { keepDataOnError: true }

/** What a week, a month or a quarter cost, and what for. */
export function ConsoleDashboardPage() {
  const { t } = useI18n()
  const { usage } = useApi()
  const [range, setRange] = useState<DashboardDays>(30)
  const asked = [usage, range, useNow(60_000, startOfToday)]
  const daily = useAsyncResource(() => usage.daily(range), asked, KEEP_DATA)
  const byModel = useAsyncResource(() => usage.byModel(range), asked, KEEP_DATA)
  const byKey = useAsyncResource(() => usage.byKey(range), asked, KEEP_DATA)

  const resources = [daily, byModel, byKey]
  const failures = failedLoads(resources)
  useBalanceNews(() => reloadAll(resources))
  // While another range is on its way, the page speaks of the one it shows.
  const days = daily.data?.days.length ?? range

  return (
    <Screen
      header={
        <ConsoleTop title={t('数据看板')}>
          <RangeChips value={range} onChange={setRange} />
        </ConsoleTop>
      }
    >
      <ConsoleLoadErrors failures={failures} />
      <ConsoleOutdated resources={resources} />

      <ConsoleBlock
        state={daily}
        failures={failures}
        skeleton={<SkeletonRows count={4} height={105} narrowHeight={100} radius={16} className="qc-kpis" />}
        errorTitle={t('统计加载失败')}
        amongOthers={null}
        inCard
      >
        {({ days }) => <DashboardKpis points={days} byModel={byModel.data?.items} />}
      </ConsoleBlock>

      <Card
        className="qc-console-trend"
        aria-label={t('消耗趋势')}
        title={t('消耗趋势')}
        extra={
          <>
            <span className="qc-hint">{t('近 {days} 日 · 单位 元', { days })}</span>
            {resourceFlags(daily).refreshing && <RefreshingBadge />}
          </>
        }
      >
        {daily.data && <CostTrend days={daily.data.days} height={CHART_HEIGHT} />}
        {/* Why it failed stands above, with the key figures. */}
        {!daily.data &&
          (daily.status === 'error' ? <BlockLoadError /> : <Skeleton height={CHART_HEIGHT} radius={8} />)}
      </Card>

      <div className="qc-duo is-tables is-even">
        <Card
          flush
          aria-label={t('按模型统计')}
          title={t('按模型')}
          extra={<ByCost isRefreshing={resourceFlags(byModel).refreshing} />}
        >
          <ConsoleBlock
            state={byModel}
            failures={failures}
            skeleton={<SkeletonRows count={4} height={36} radius={6} />}
          >
            {({ items }) =>
              items.length > 0 ? (
                <UsageByModelTable items={items} />
              ) : (
                <StateBlock
                  title={t('期内暂无模型用量')}
                  hint={t('换一个统计范围，或先去聊天页发起一次对话')}
                  action={<ChatLink />}
                />
              )
            }
          </ConsoleBlock>
        </Card>
        <Card
          flush
          aria-label={t('按密钥统计')}
          title={t('按密钥')}
          extra={<ByCost isRefreshing={resourceFlags(byKey).refreshing} />}
        >
          <ConsoleBlock
            state={byKey}
            failures={failures}
            skeleton={<SkeletonRows count={4} height={36} radius={6} />}
          >
            {({ items }) =>
              items.length > 0 ? (
                <UsageByKeyTable items={items} />
              ) : (
                <StateBlock
                  title={t('期内暂无调用')}
                  hint={t('App 内对话与 API Key 调用都会计入这里')}
                  action={
                    <a className={buttonClass({ variant: 'ghost', small: true })} href={routeHref('/keys')}>
                      {t('创建密钥')}
                      <SpotlightDot feature="apikeys-redesign" />
                    </a>
                  }
                />
              )
            }
          </ConsoleBlock>
        </Card>
      </div>
    </Screen>
  )
}

interface RangeChipsProps {
  readonly value: DashboardDays
  readonly onChange: (days: DashboardDays) => void
}

function RangeChips({ value, onChange }: RangeChipsProps) {
  const { t } = useI18n()
  return (
    // biome-ignore lint/a11y/useSemanticElements: a fieldset cannot be a row of segments
    <div className="qc-seg" role="group" aria-label={t('统计范围')}>
      {DASHBOARD_DAY_RANGES.map(days => (
        <button
          key={days}
          type="button"
          className={classes('qc-scenario-chip', days === value && 'is-active')}
          aria-pressed={days === value}
          onClick={() => onChange(days)}
        >
          {t('{n} 天', { n: days })}
        </button>
      ))}
    </div>
  )
}

/** The order in which the backend sends the rows. */
function ByCost({ isRefreshing }: { isRefreshing: boolean }) {
  const { t } = useI18n()
  return (
    <>
      <span className="qc-hint">{t('消耗降序')}</span>
      {isRefreshing && <RefreshingBadge />}
    </>
  )
}
