/*
 * Loads the leaderboard through a cached resource and shows a skeleton, an error with a retry, or
 * the ranking with its sources. A refresh does not take the ranking away: the header reports one
 * that is running, and a failed one is reported next to the date of the figures, with its own
 * retry. The choice of metric and filters is left to Ranking, to which the date and that report
 * are passed as children.
 */
import { ExternalLink } from 'lucide-react'
import type { ReactNode } from 'react'
import { useApi } from '../../../core/contexts'
import { useI18n } from '../../../core/i18n/LanguageProvider'
import { BUILD_SETTINGS } from '../../../core/settings'
import { useCachedResource } from '../../../shell/kit/data/useCachedResource'
import { formatDateTime } from '../../../shell/kit/format'
import { backTargetFor } from '../../../shell/kit/routing/backTarget'
import { useHashRoute } from '../../../shell/kit/routing/useHashRoute'
import { CacheStatus, Card, ErrorState, PageHeader, Screen, Skeleton } from '../../../shell/kit/ui'
import './leaderboardPage.css'
import { Ranking } from './Ranking'

/** How the models of all makers compare, measured by others: none of it is about what is sold here. */
export function LeaderboardPage() {
  const { t } = useI18n()
  // Path and query settle where the back button leads; where they yield no target it goes to
  // '/me'.
  const { path, query } = useHashRoute()
  const { leaderboard } = useApi()
  const state = useCachedResource('leaderboard', () => leaderboard.get(), [leaderboard])
  return (
    <Screen
      width="narrow"
      header={
        <PageHeader
          title={t('模型榜单')}
          back={backTargetFor(path, query) ?? '/me'}
          actions={state.refreshing && <CacheStatus state={state} />}
        />
      }
    >
      {state.status === 'loading' && <Skeleton height={420} radius={16} />}
      {state.status === 'error' && <ErrorState error={state.error} onRetry={state.reload} page />}
      {state.status === 'ready' && (
        <>
          <Ranking models={state.data.models}>
            <p className="qc-hint qc-num">
              {t(state.data.isSeed ? '行业数据快照 · {time}' : '每日更新 · {time}', {
                time: formatDateTime(state.data.updatedAt),
              })}
            </p>
            {state.refreshError && <CacheStatus state={state} onRetry={state.refresh} />}
          </Ranking>
          <Sources attributionUrl={state.data.attributionUrl} />
        </>
      )}
    </Screen>
  )
}

/**
 * Appended to the host as it is, so the slash between them comes from here and the host setting
 * has to end without one.
 */
const BENCHMARK_PATH = '/benchmarks/swe-bench-pro'

/**
 * The link to the source of the figures is there in each case. The second one depends on the
 * build: without a benchLmHost it is left out, so that no link is made from a bare path.
 */
function Sources({ attributionUrl }: { attributionUrl: string }) {
  const { t } = useI18n()
  const { benchLmHost } = BUILD_SETTINGS
  return (
    <Card className="qc-lead-source" aria-label={t('数据来源')}>
      <h2 className="qc-section-title">{t('数据来源与延伸阅读')}</h2>
      <OutsideLink href={attributionUrl}>
        {t('Artificial Analysis · 全指标行业榜（本页数据来源）')}
      </OutsideLink>
      {benchLmHost && (
        <OutsideLink href={benchLmHost + BENCHMARK_PATH}>
          {t('BenchLM · SWE-bench Pro 真实软件工程榜')}
        </OutsideLink>
      )}
      <p className="qc-hint">
        {t(
          '以上为境外网站，能否打开取决于你的网络环境。榜单指数与价格均为第三方对各官方 API 的独立评测（价格为美元牌价），仅供了解行业格局，与栖川在售模型及售价无关。',
        )}
      </p>
    </Card>
  )
}

/**
 * The page opens in a new tab. noopener denies it a handle on this window, and noreferrer keeps
 * the address of this page out of its request.
 */
function OutsideLink({ href, children }: { href: string; children: ReactNode }) {
  return (
    <a className="qc-link" href={href} target="_blank" rel="noopener noreferrer">
      {children}
      <ExternalLink size={14} className="qc-icon" />
    </a>
  )
}
